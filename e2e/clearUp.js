module.exports = require('./browser').closeBrowser;
