#include "engine/gui/WebPageStyle.h"

namespace Engine {

const char* const WebPageStyle = R"css(
html { display: block; position: relative; }
head, script, style, template, noscript, title, meta, link, datalist, dialog, svg, math, canvas,
audio, video, object, embed, iframe, button, input, select, textarea { display: none; }
body, address, article, aside, blockquote, center, details, dd, div, dl, dt, fieldset, figcaption,
figure, footer, form, h1, h2, h3, h4, h5, h6, header, hr, main, nav, ol, p, pre, section, summary,
ul { display: block; }
[hidden] { display: none; }

body { margin: 16px; font-size: 16px; line-height: 1.45; color: #262b33; }
h1, h2, h3, h4, h5, h6 { font-weight: bold; line-height: 1.25; }
h1 { font-size: 1.7em; margin: 0.5em 0; }
h2 { font-size: 1.4em; margin: 0.9em 0 0.4em 0; }
h3 { font-size: 1.2em; margin: 0.9em 0 0.4em 0; }
h4, h5, h6 { font-size: 1em; margin: 1em 0 0.4em 0; }
p, dl { margin: 0 0 0.8em 0; }
blockquote, figure { margin: 0.8em 24px; }
dd { margin-left: 24px; }
dt, th, b, strong { font-weight: bold; }
hr { border-top: 1px solid #b9bcc2; margin: 1em 0; }
pre, textarea { white-space: pre; }
pre { margin: 0.8em 0; }
center { text-align: center; }
address, cite, dfn, em, i, var { font-style: italic; }
ins, u { text-decoration: underline; }
del, s, strike { text-decoration: line-through; }
small { font-size: 0.85em; }
big { font-size: 1.2em; }
sub { font-size: 0.75em; vertical-align: sub; }
sup { font-size: 0.75em; vertical-align: super; }
mark { background-color: #f5e39b; }
a:link { color: #1c5a9c; text-decoration: underline; cursor: pointer; }
br, img { display: inline-block; }

ul, ol { margin: 0 0 0.8em 0; padding-left: 28px; }
ul ul, ul ol, ol ul, ol ol { margin-bottom: 0; }
li { display: list-item; margin: 0.15em 0; }
ul { list-style-type: disc; }
ul ul, ol ul { list-style-type: circle; }
ol { list-style-type: decimal; }

table { display: table; border-collapse: separate; border-spacing: 2px; margin: 0 0 0.8em 0;
        text-indent: 0; }
caption { display: table-caption; text-align: center; font-weight: bold; }
colgroup { display: table-column-group; }
col { display: table-column; }
thead { display: table-header-group; }
tbody { display: table-row-group; }
tfoot { display: table-footer-group; }
tr { display: table-row; }
td, th { display: table-cell; padding: 3px 8px; vertical-align: inherit; }
th { text-align: left; border-bottom: 1px solid #b9bcc2; }
thead, tbody, tfoot, tr { vertical-align: middle; }
)css";

}  // namespace Engine
