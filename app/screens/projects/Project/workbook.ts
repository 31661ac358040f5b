import { strToU8, zipSync } from 'fflate';

export interface Row {
  cells: readonly string[];
  /** Shown on a yellow background. */
  isMarked?: boolean;
}

export interface Sheet {
  name: string;
  rows: readonly Row[];
}

/** In characters. */
const COLUMN_WIDTH = 20;
/** In points; two lines fit. */
const ROW_HEIGHT = 40;

const HEAD = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n';
const OFFICE = 'http://schemas.openxmlformats.org';
const SHEET = `${OFFICE}/spreadsheetml/2006/main`;
const LINKS = `${OFFICE}/officeDocument/2006/relationships`;
const PACKAGE = `${OFFICE}/package/2006`;
const CONTENT = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

/** Removes characters that XML doesn't allow: no program would open the file. */
const escaped = (text: string): string =>
  text.replace(/[^\t\n\r\u{20}-\u{D7FF}\u{E000}-\u{FFFD}\u{10000}-\u{10FFFF}]/gu, '').replace(/[&<>"]/g, found => entities[found]);

/** Indexes of the cell formats in `styles`. */
const PLAIN = 1;
const MARKED = 2;

const centred = (fill: number) =>
  `<xf xfId="0" numFmtId="0" fontId="0" fillId="${fill}" borderId="0" applyFill="1" applyAlignment="1"><alignment horizontal="center" vertical="center" wrapText="1"/></xf>`;

/** Spreadsheet programs replace the first two fills by their own. */
const styles = `<styleSheet xmlns="${SHEET}">
<fonts count="1"><font><sz val="11"/><name val="Calibri"/></font></fonts>
<fills count="3"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill><fill><patternFill patternType="solid"><fgColor rgb="FFFFFF00"/></patternFill></fill></fills>
<borders count="1"><border/></borders>
<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>
<cellXfs count="3"><xf xfId="0" numFmtId="0" fontId="0" fillId="0" borderId="0"/>${centred(0)}${centred(2)}</cellXfs>
<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles>
</styleSheet>`;

function worksheet({ rows }: Sheet): string {
  if (!rows.length) return `<worksheet xmlns="${SHEET}"><sheetData/></worksheet>`;
  const drawn = rows.map(({ cells, isMarked }) => {
    const look = isMarked ? MARKED : PLAIN;
    const texts = cells.map(text => `<c s="${look}" t="inlineStr"><is><t xml:space="preserve">${escaped(text)}</t></is></c>`);
    return `<row ht="${ROW_HEIGHT}" customHeight="1">${texts.join('')}</row>`;
  });
  const columns = `<cols><col min="1" max="${rows[0].cells.length}" width="${COLUMN_WIDTH}" customWidth="1"/></cols>`;
  return `<worksheet xmlns="${SHEET}">${columns}<sheetData>${drawn.join('')}</sheetData></worksheet>`;
}

/** Writes a workbook as spreadsheet programs expect it: a zipped folder of XML documents. */
export function writeWorkbook(sheets: readonly Sheet[]): Uint8Array<ArrayBuffer> {
  const each = (part: (number: number, sheet: Sheet) => string) => sheets.map((sheet, index) => part(index + 1, sheet)).join('');
  const documents: Record<string, string> = {
    '[Content_Types].xml': `<Types xmlns="${PACKAGE}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>`
      + `<Override PartName="/xl/workbook.xml" ContentType="${CONTENT}.sheet.main+xml"/><Override PartName="/xl/styles.xml" ContentType="${CONTENT}.styles+xml"/>`
      + `${each(number => `<Override PartName="/xl/worksheets/sheet${number}.xml" ContentType="${CONTENT}.worksheet+xml"/>`)}</Types>`,
    '_rels/.rels': `<Relationships xmlns="${PACKAGE}/relationships"><Relationship Id="rId1" Type="${LINKS}/officeDocument" Target="xl/workbook.xml"/></Relationships>`,
    'xl/workbook.xml': `<workbook xmlns="${SHEET}" xmlns:r="${LINKS}"><sheets>`
      + `${each((number, { name }) => `<sheet name="${escaped(name)}" sheetId="${number}" r:id="rId${number}"/>`)}</sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': `<Relationships xmlns="${PACKAGE}/relationships">`
      + `${each(number => `<Relationship Id="rId${number}" Type="${LINKS}/worksheet" Target="worksheets/sheet${number}.xml"/>`)}`
      + `<Relationship Id="rId${sheets.length + 1}" Type="${LINKS}/styles" Target="styles.xml"/></Relationships>`,
    'xl/styles.xml': styles,
    ...Object.fromEntries(sheets.map((sheet, index) => [`xl/worksheets/sheet${index + 1}.xml`, worksheet(sheet)])),
  };
  return zipSync(Object.fromEntries(Object.entries(documents).map(([path, text]) => [path, strToU8(HEAD + text)])));
}
