/** Jest runs CommonJS, which has no `import()`. */
const importAsRequire = ({ template }) => ({
  visitor: {
    Import({ parentPath }) {
      parentPath.replaceWith(template.expression.ast`Promise.resolve().then(() => require(${parentPath.node.arguments[0]}))`);
    },
  },
});

module.exports = api => ({
  presets: ['babel-preset-expo'],
  plugins: api.env('test') ? [importAsRequire] : [],
});
