import './app/screens/routes';
import './app/core/entry';
