/** Jest runs CommonJS, which has no `import()`. A test that runs several phones gives each of them its own `requireLate`. */
const importAsRequire = ({ template, types }) => ({
  visitor: {
    Import({ parentPath, scope }) {
      const program = scope.getProgramParent();
      if (!program.hasOwnBinding('requireLate')) {
        program.push({ id: types.identifier('requireLate'), init: template.expression.ast`globalThis.requireLate ?? require` });
      }
      parentPath.replaceWith(template.expression.ast`Promise.resolve().then(() => requireLate(require.resolve(${parentPath.node.arguments[0]})))`);
    },
  },
});

module.exports = api => ({
  presets: ['babel-preset-expo'],
  plugins: api.env('test') ? [importAsRequire] : [],
});
