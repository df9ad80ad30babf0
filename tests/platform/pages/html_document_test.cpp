#include "platform/pages/html_document.h"

#include <gtest/gtest.h>

#include "platform/pages/damaged_page.h"
#include "platform/pages/text_graphics.h"

namespace platform {
namespace {

using Calls = std::vector<std::string>;

// Runs the whole path once, from HTML to the recorded calls. With the default width of 96 and the
// usual body margins of 8, a line has room for only eight letters, so even short texts show how
// words wrap.
Calls Draw(std::string_view html, float width = 96) {
  HtmlDocument page({int(width), 200});
  // Connected before SetHtml, so no question can be missed. Only the address `p` is answered, with
  // a picture of 1000 by 500 that is far wider than these pages, so a case that shows it also
  // checks how it is scaled down.
  const core::Connection pictures = page.ImageLoad.Add([](HtmlImageLoadEventArgs& question) {
    if (question.Src == "p") question.Callback({.Image = std::make_shared<render::Texture>(1000, 500)});
  });
  page.SetHtml(html);
  testing::TextGraphics graphics;
  page.PerformLayout(width, graphics);
  page.PerformPaint(graphics);
  return graphics.Calls;
}

// To work out a case, add 10 for each letter and space and start a new line where a word would
// pass the right edge. In the first case the margins leave room from 8 to 88: `aaa` ends at 38,
// `bbb` goes from 48 to 78, and `ccc` would have to begin at 88, so it moves down from 8 to 28.
TEST(HtmlDocument, WordsFlowIntoLinesAndBlocks) {
  // Margins that meet aren't added, the larger one counts: with 10 below `a` and 20 above `b`, `a`
  // covers 10 to 30 and `b` starts at 50, not 60. List markers end 5 before their text and grow to
  // the left: `9.` starts at 15, `10.` at 5 and `iii.` at -5. A width includes the padding: the
  // last box, 60 wide, is centred at (96 - 60) / 2 = 18, and `bb` in the remaining 50 stands at 18
  // + 5 + 15 = 38.
  const std::pair<const char*, Calls> cases[] = {
      {"<body><p style='margin:0'>aaa <b>bbb</b> ccc<br>dd</p>ee<div>f</div>",
       {"aaa 8 8", "bbb 48 8", "ccc 8 28", "dd 8 48", "ee 8 68", "f 8 88"}},
      // Text isn't lost where a block is inside an inline element.
      {"<body><i>a<div>b</div>c</i>", {"a 8 8", "b 8 28", "c 8 48"}},
      {"<body style='text-align:right'>a b<div style='text-align:center'>cc</div>",
       {"a 58 8", "b 78 8", "cc 38 28"}},
      {"<body dir=rtl>a bb c</body>", {"a 58 8", "bb 28 8", "c 8 8"}},
      {"<body style='margin:0'><p style='margin:10px 0'>a</p><p style='margin:20px 0 0'>b</p>",
       {"a 0 10", "b 0 50"}},
      {"<body style='margin:0;white-space:nowrap'>aaaa <span>bbbb cccc</span>",
       {"aaaa 0 0", "bbbb 0 20", "cccc 50 20"}},
      {"<body style='margin:0'><pre style='margin:0'>a  b\nc</pre>",
       {"a 0 0", "   10 0", "b 30 0", "c 0 20"}},
      {"<body style='margin:0'><ol style='margin:0 0 0 40px' start=9><li>a</li><li>b</li></ol>",
       {"9. 15 0", "a 40 0", "10. 5 20", "b 40 20"}},
      {"<body style='margin:0'><ol style='margin:0 0 0 40px;list-style-type:lower-roman' reversed=1 start=4>"
       "<li>a</li><li>b</li></ol>",
       {"iv. 5 0", "a 40 0", "iii. -5 20", "b 40 20"}},
      {"<body style='margin:0'>a<div style='display:flex'><b>b</b></div><p "
       "style='margin:0;display:grid'>c</p>d",
       {"a 0 0", "b 0 20", "c 0 40", "d 0 60"}},
      {"<body style='margin:0'>a<div style='display:flow-root'>b</div><div "
       "style='display:-webkit-box'>c</div>"
       "<b style='display:table-cell'>d</b>e",
       {"a 0 0", "b 0 20", "c 0 40", "d 0 60", "e 0 80"}},
      {"<body style='margin:0'>a <div style='display:contents'>b <p style='margin:0'>c</p></div>"
       "<p style='margin:0;display:initial'>d</p> <b style='display:-webkit-inline-box'>e</b>",
       {"a 0 0", "b 20 0", "c 0 20", "d 0 40", "e 20 40"}},
      // Word spacing is added twice: as a length (4) and in points, like a font's size (3).
      {"<body style='margin:0;'><span style='word-spacing:4px'>a b</span>", {"a 0 0", "b 27 0"}},
      {"<body style='margin:0'><div style='width:100%;padding:5px;background-color:#ffffff'>a</div>",
       {"box 0 0 96 30", "a 5 5"}},
      // A picture without a source shows an empty frame.
      {"<body style='margin:0'>a<img width=10 height=10>b</body>",
       {"line 10 1 14 0", "line 10 13 14 0", "line 11 0 0 14", "line 23 0 0 14", "a 0 0", "b 34 0"}},
      {"<body style='margin:0'>a <span><br>b</span><p style='margin:0'>c<br></p><span><br>d</span>",
       {"a 0 0", "b 0 20", "c 0 40", "d 0 73.9333"}},
      // Invisible elements take no space and don't separate blocks.
      {"<body style='margin:0'><p style='margin:0 0 10px'>a</p><style>i{}</style><p style='margin:10px "
       "0'>b</p>",
       {"a 0 0", "b 0 30"}},
      // A link as a button, with and without text.
      {"<body style='margin:0'>a <a style='display:inline-block;width:60px;height:30px;background-color:#fff;"
       "text-decoration:none'>b</a>",
       {"box 20 0 60 30", "a 0 0", "b 20 0"}},
      {"<body style='margin:0'>aaaa <b "
       "style='display:inline-block;width:60px;height:30px;background-color:#fff'>"
       "</b><p style='margin:0'>b",
       {"aaaa 0 0", "box 0 20 60 30", "b 0 50"}},
      {"<body style='margin:0;text-align:center'>"
       "<b style='display:inline-block;width:60px;padding:5px;background-color:#fff'>bb</b>",
       {"box 18 0 60 30", "bb 38 5"}},
  };
  // Whole sequences are compared, so a superfluous call or a changed order fails as well. The
  // order matters: the button's box at 20 comes before the word `a` at 0, because a background
  // drawn later could cover text. The HTML serves as the message, as the cases have no names.
  for (const auto& [html, calls] : cases) EXPECT_EQ(Draw(html), calls) << html;
}

// The Arabic letter is two bytes, so it is 20 wide.
TEST(HtmlDocument, ArabicPagesKeepLatinWordsInOrder) {
  // Words marked with `<` are placed from right to left, the others from left to right. A Latin
  // word begins a run that keeps its own order and takes the signs and numbers after it along: in
  // `Cup - 10-20` the parts stand at 0, 40, 60 and 90. Without a Latin word the parts of `10-20`
  // change sides, `10-` at 70 and `20` at 40, and so does a hyphen between `Cup` and an Arabic
  // letter. In the list the left margin of 40 acts on the right: the text's area ends at 260, and
  // the marker follows at 265.
  const std::pair<const char*, Calls> cases[] = {
      {"ك Golden Cup 5 ك", {"<ك 170 0", "Golden 40 0", "Cup 110 0", "5 150 0", "<ك 0 0"}},
      {"ك Cup - 10-20", {"<ك 120 0", "Cup 0 0", "- 40 0", "10- 60 0", "20 90 0"}},
      {"ك Cup - ك", {"<ك 110 0", "Cup 70 0", "<- 40 0", "<ك 0 0"}},
      {"10-20 ك", {"<10- 70 0", "<20 40 0", "<ك 0 0"}},
      {"ك<br>Golden Cup", {"<ك 0 0", "Golden 0 20", "Cup 70 20"}},
      {"<ul style='margin:0 0 0 40px'><li>ك</li></ul>", {"<• 265 0", "<ك 0 0"}}};
  // At a width of 300 these texts break only at `<br>`, so the places show the order of the words
  // and not the wrapping.
  for (const auto& [html, calls] : cases)
    EXPECT_EQ(Draw("<body dir=rtl style='margin:0'>" + std::string(html) + "</body>", 300), calls) << html;
}

// In the first case 100 - 30 - 20 leaves 50 for the middle column, just enough for `bb bb`. The
// second pair needs another line, which makes the row 40 high, and so `a` and `c` are centred at
// (40 - 20) / 2 = 10.
TEST(HtmlDocument, TablesPutThingsSideBySide) {
  // Where the wanted widths exceed the table's, the widest column gives way: 30 and 90 within 100
  // become 30 and 70, and beside a column of 1000000000 the other one still keeps its 10, so `b`
  // stands at 90. A picture's percentage refers to its cell: 100 less a padding of 5 on both sides
  // is 90, and the ratio of two to one makes it 45 high. Header and footer groups change places
  // but not the order of drawing: `b` is drawn first, at 20. The last case must end in reasonable
  // time despite its enormous spans.
  const std::pair<const char*, Calls> cases[] = {
      // The middle column gets the remaining width, and cells are centred vertically.
      {"<table style='width:100%;border-spacing:0'><tr><td width='30'>a</td><td>bb bb bb bb</td><td "
       "width='20'>c</td></tr></table>",
       {"a 0 10", "bb 30 0", "bb 60 0", "bb 30 20", "bb 60 20", "c 80 10"}},
      {"<table style='border-spacing:0'><tr><td rowspan=2>a</td><td>b</td></tr><tr><td>c</td></tr></table>",
       {"a 0 10", "b 10 0", "c 10 20"}},
      {"<table style='border-spacing:0'><tr><td "
       "colspan=2>aaaa</td></tr><tr><td>b</td><td>c</td></tr></table>",
       {"aaaa 0 0", "b 0 20", "c 20 20"}},
      {"<table style='border-spacing:0'><tr><td>a <b>b</b> c</td><td>d</td></tr></table>",
       {"a 0 0", "b 20 0", "c 40 0", "d 50 0"}},
      {"a<table "
       "style='border-spacing:0;background-color:#fff'><caption>b</caption><tr><td>ccc</td></tr></table>d",
       {"a 0 0", "box 0 40 30 20", "b 10 20", "ccc 0 40", "d 0 60"}},
      {"<table style='border-spacing:0'><tr><td>a<caption>b</caption></td></tr></table>",
       {"a 0 0", "b 0 20"}},
      // A table in a cell needs room for all of its columns.
      {"<table style='border-spacing:0'><tr><td>a</td><td><table "
       "style='border-spacing:0'><tr><td>bbb</td><td>ccc</td></tr></table></td></tr></table>",
       {"a 0 0", "bbb 10 0", "ccc 40 0"}},
      // The widest columns shrink first. Percentages of an unknown width count as nothing.
      {"<table style='width:100%;max-width:60px;border-spacing:0'><tr><td width='20'>aa</td><td>bb bb bb"
       "</td></tr></table>",
       {"aa 0 20", "bb 20 0", "bb 20 20", "bb 20 40"}},
      {"<table style='width:100%;border-spacing:0'><tr><td width='30'>a</td><td width='90'>bb "
       "bb</td></tr></table>",
       {"a 0 0", "bb 30 0", "bb 60 0"}},
      {"<table style='border-spacing:0'><tr><td style='padding:5px'><img src=p "
       "width='100%'></td></tr></table>",
       {"picture 5 5 90 45"}},
      {"<table style='border-spacing:0'><tr><td>aaaa</td><td><img src=p "
       "style='max-width:100%'></td></tr></table>",
       {"aaaa 0 5", "picture 40 0 60 30"}},
      // Cells with heights of their own.
      {"<table style='border-spacing:0'><tr><td height='50' valign='bottom'>a</td><td height='60'><b "
       "style='background-color:#fff'>b</b></td></tr></table>",
       {"a 0 40", "box 10 20 10 20", "b 10 20"}},
      {"<table style='border-spacing:0'><tr><td width='1000000000'>a</td><td>b</td></tr></table>",
       {"a 0 0", "b 90 0"}},
      // Tables that styles make of other elements needn't have rows and cells.
      {"<div style='display:table'><b>a</b></div>b", {"a 0 0", "b 0 20"}},
      {"<div style='display:table'><i style='display:table-cell'>a</i><i "
       "style='display:table-cell'>b</i></div>"
       "<div style='display:inline-table'><i style='display:table-row'><p style='margin:0'>c</p></i></div>d",
       {"a 0 0", "b 10 0", "c 0 20", "d 0 40"}},
      {"<div style='display:table'><div style='display:table-footer-group'>b</div>"
       "<div style='display:table-header-group'><i style='display:table-cell'>a</i></div></div>",
       {"b 0 20", "a 0 0"}},
      {"<table style='border-spacing:0'><col span=2000000000><tr><td colspan=2000000000 "
       "rowspan=2000000000>a</td></tr></table>",
       {"a 0 0"}},
  };
  // The body isn't closed here, so it has to end with the text. The width is 100 instead of the
  // usual 96, which keeps percentages and remaining widths easy to reckon with.
  for (const auto& [html, calls] : cases)
    EXPECT_EQ(Draw(std::string("<body style='margin:0'>") + html, 100), calls) << html;
}

// Unlike in `Draw`, the page is scrolled down by 100 and any address gets a picture of 10 by 30.
// So a fixed box with `top:5px` is drawn at 105 and a fixed picture without a top at 100, while
// the other boxes keep their places. Absolute boxes are drawn after the text around them even if
// they come first in the HTML.
TEST(HtmlDocument, BoxesHaveBordersAndPictures) {
  // A line is given by its middle: a top border of 2 lies at 1, the right one at 95. Sides that
  // are alike and share a radius become one frame. At `right bottom` a picture of 10 by 30 in a
  // box of 96 by 20 starts at 86 and loses its upper 10 rows, so its part begins at 10; centred,
  // it starts at 43 and loses 5. Clipping leaves out the borders: a height of 10 with borders of 2
  // shows 6. A height of `100` without a unit has no effect, so the box is one line high.
  const std::pair<const char*, Calls> cases[] = {
      // The corners of slanted sides meet.
      {"<div style='border:4px inset;border-right-style:none'>a</div>",
       {"polygon 0 0 96 4", "polygon 4 24 92 4", "polygon 0 0 4 24", "a 4 4"}},
      {"<div style='border:2px dashed;border-bottom-style:hidden'>a</div>",
       {"line 0 1 96 0", "line 1 0 0 22", "line 95 0 0 22", "a 2 2"}},
      {"<div style='border:2px solid;corner-radius:5px'>a</div>", {"frame 0 0 96 24", "a 2 2"}},
      // The left side of an inline box is drawn at its beginning, the right side at its end.
      {"<span style='border:1px solid'>aaaa bbbbb</span>",
       {"line 0 -0.5 41 0", "line 0 20.5 41 0", "line 0.5 -1 0 22", "aaaa 1 0", "line 0 19.5 51 0",
        "line 0 40.5 51 0", "line 50.5 19 0 22", "bbbbb 0 20"}},
      {"<hr style='margin-top:5px'>",
       {"polygon 0 5 95 1", "polygon 1 6 95 1", "polygon 0 5 1 1", "polygon 95 6 1 1"}},
      {"<hr size=1>", {"polygon 0 16.1333 96 1"}},
      {"<hr style='height:1px;border:none'>", {"line 0 16.6333 96 0"}},
      {"<hr style='margin-top:5px;padding:3px 0'>",
       {"polygon 0 5 95 1", "polygon 1 12 95 1", "polygon 0 5 1 7", "polygon 95 6 1 7"}},
      {"<u style='padding-left:6px'>a</u>", {"a 6 0", "line 6 17 10 0"}},
      {"<div style='background-image:url(p)'>a</div>", {"picture 0 0 96 20", "part 0 0 96 20", "a 0 0"}},
      {"<div style='background-image:url(p);background-position:right "
       "bottom;background-repeat:no-repeat'>a</div>",
       {"picture 86 0 10 20", "part 0 10 10 20", "a 0 0"}},
      {"<div style='background-image:url(p);background-position:center;background-repeat:repeat-y'>a</div>",
       {"picture 43 0 10 20", "part 0 5 10 20", "a 0 0"}},
      // Fixed boxes stay in sight and are drawn above all others.
      {"<div style='position:fixed;top:5px;left:7px'>a</div><div style='position:absolute'>b</div>c",
       {"c 0 0", "b 0 0", "a 7 105"}},
      {"a <b style='position:fixed;top:5px;background-color:#fff'>bb</b>c<img src=p "
       "style='position:fixed;left:9px'>",
       {"a 0 0", "c 20 0", "box 0 105 20 20", "bb 0 105", "picture 9 100 10 30"}},
      {"<div style='overflow:hidden;height:10px'>a<br>b</div>c",
       {"clip 0 0 96 10", "a 0 0", "b 0 20", "pop", "c 0 10"}},
      {"<div style='overflow:hidden;border:2px solid;corner-radius:5px;padding:3px;height:10px'>a</div>b",
       {"frame 0 0 96 10", "clip 2 2 92 6", "a 5 5", "pop", "b 0 10"}},
      {"<div style='overflow:hidden;height:0px'>a</div>b", {"clip 0 0 96 0", "a 0 0", "pop", "b 0 0"}},
      {"<div style='overflow:hidden;height:100'>a</div>b", {"clip 0 0 96 20", "a 0 0", "pop", "b 0 20"}},
      // A badge on a picture.
      {"<i style='position:absolute;margin:4px 0 0 3px;background-color:#fff'><b>a</b></i><img src=p>b",
       {"picture 0 0 10 30", "b 20 0", "box 3 4 10 20", "a 3 4"}},
      {"<table style='border-spacing:0;empty-cells:hide'><tr><td "
       "bgcolor=#ffffff></td><td bgcolor=#ffffff> </td><td>a</td><td "
       "bgcolor=#ffffff>&nbsp;</td></tr></table>",
       {"a 0 0", "box 10 0 10 20", "  10 0"}},
      {"<table border style='border-spacing:0'><tr><td>a</td></tr></table>",
       {"line 0 0.5 12 0", "line 0 21.5 12 0", "line 0.5 0 0 22", "line 11.5 0 0 22", "a 1 1"}},
      {"<table border style='border-collapse:collapse'><tr><td>a</td></tr></table>",
       {"line 0 0.5 12 0", "line 0 21.5 12 0", "line 0.5 0 0 22", "line 11.5 0 0 22", "a 1 1"}},
      {"<table border=0 style='border-spacing:0'><tr><td>a</td></tr></table>", {"a 0 0"}},
  };
  for (const auto& [html, calls] : cases) {
    HtmlDocument page({96, 200});
    page.ScrollOffset = {0, 100};
    // The answer is given within the event, so the picture's size is known in time and a single
    // layout is enough.
    const core::Connection pictures = page.ImageLoad.Add([](HtmlImageLoadEventArgs& question) {
      question.Callback({.Image = std::make_shared<render::Texture>(10, 30)});
    });
    page.SetHtml(std::string("<body style='margin:0'>") + html + "</body>");
    testing::TextGraphics graphics;
    page.PerformLayout(96, graphics);
    page.PerformPaint(graphics);
    EXPECT_EQ(graphics.Calls, calls) << html;
  }
}

// Sides that differ can't be one frame, so straight lines and curves are drawn apart, and a line
// ends where a radius begins. The box is 20 + 2 = 22 high. Its bottom line lies at 21 and runs
// from 10 to 96, as the lower right radius is zero. The left line is 6 thick, so its middle is at
// 3, and between two radii of 10 only 2 of its length remain.
TEST(HtmlDocument, SidesOfRoundedBoxesDiffer) {
  const Calls calls = Draw(
      "<body style='margin:0'><div style='border:2px solid;border-left:6px dashed;border-top-style:none;"
      "corner-radius:10px;corner-se-radius:0'>a</div>",
      96);
  // Radii can have any unit: here an em is 16 pixels.
  const Calls inEms = Draw(
      "<body style='margin:0;font-size:12pt'><div style='border:2px solid;border-left-width:6px;"
      "corner-nw-radius:1em'>a</div>",
      96);
  // At 12pt the radius would be 16, but the box is 20 + 2 + 2 = 24 high, so it is cut to 12. The
  // top line therefore starts at 12 and is 96 - 12 = 84 long.
  EXPECT_EQ(std::ranges::count(inEms, "line 12 1 84 0"), 1) << "half the height at most";
  // Asks for exactly one such call, so a side that is drawn twice fails too.
  const auto has = [&](const char* call) { return std::ranges::count(calls, call) == 1; };
  EXPECT_TRUE(has("line 10 21 86 0") && has("line 3 10 0 2") && has("line 95 10 0 12")) << calls.front();
  // Only the number of polygons is compared, not their places, so drawing the curves in finer or
  // coarser steps would change this sum as well.
  EXPECT_EQ(std::ranges::count_if(calls, [](const std::string& call) { return call.starts_with("polygon"); }),
            6 + 12 + 12);
}

// `c` would cover 40 to 60 and cross the page's end at 50, so it moves to 51, just behind it. It
// ends at 71, where the row of two lines would reach 111 and cross 100, so the row goes to 101 as
// a whole.
TEST(HtmlDocument, OnPaperRowsAndWordsStandOnOnePage) {
  HtmlDocument page({96, 200});
  // The height of the paper is independent of the canvas, which stays 200 high. It is set before
  // the layout because that is where words and rows get their places.
  page.Pages.Height = 50;
  page.SetHtml(
      "<body style='margin:0'>a<br>b<br>c<table style='border-spacing:0;page-break-inside:avoid'>"
      "<tr><td>d<br>e</td></tr></table>");
  testing::TextGraphics graphics;
  page.PerformLayout(96, graphics);
  page.PerformPaint(graphics);
  EXPECT_EQ(graphics.Calls, (Calls{"a 0 0", "b 0 20", "c 0 51", "d 0 101", "e 0 121"}));
}

TEST(HtmlDocument, WithoutAWidthItIsAsWideAsItsLongestLine) {
  HtmlDocument page({96, 200});
  page.SetHtml("<body style='margin:0 5px'>aaa bbb ccc<table><tr><td>a</td><td>b</td></tr></table>");
  // A width of 0 sets no limit: the text of 110 and two margins of 5 make 120. The height is 20
  // for the line and 24 for the table, which has its default spacing of 2 above and below the row.
  EXPECT_EQ(page.PerformLayout(0, testing::TextGraphics()), core::Vector2(120, 44));
  // The first size is the least and the second the most, where zero sets no limit. Within 80 the
  // margins leave 70, just enough for `aaa bbb`, so `ccc` needs a second line and the height is 40
  // + 24 = 64. In the next call the least size wins both ways: 120 by 44 becomes 200 by 50.
  EXPECT_EQ(page.MeasureWithin({0, 50}, {80, 0}, testing::TextGraphics()), core::Vector2(80, 64));
  EXPECT_EQ(page.MeasureWithin({200, 50}, {}, testing::TextGraphics()), core::Vector2(200, 50));
}

// The text of a paragraph is its index, so number n stands at 20 * n. The visible strip covers 990
// to 1010 and cuts both number 49, from 980 to 1000, and number 50, from 1000 to 1020. The layout
// still counts the ones that aren't drawn: 100 * 20 = 2000.
TEST(HtmlDocument, OnlyWhatIsInSightIsDrawn) {
  std::string html = "<body style='margin:0'>";
  for (int i = 0; i < 100; ++i) html += "<p style='margin:0'>" + std::to_string(i) + "</p>";
  HtmlDocument page({96, 200});
  page.SetHtml(html);
  testing::TextGraphics graphics;
  EXPECT_EQ(page.PerformLayout(96, graphics), core::Vector2(96, 2000));
  graphics.Visible = {0, 990, 96, 20};
  page.PerformPaint(graphics);
  EXPECT_EQ(graphics.Calls, (Calls{"49 0 980", "50 0 1000"}));
}

// Fixed boxes enlarge neither their parent nor the page.
TEST(HtmlDocument, FixedBoxesTakeNoRoom) {
  HtmlDocument page({96, 200});
  page.SetHtml(
      "<body style='margin:0'><p style='margin:0'>a</p><p style='margin:0'>b</p>"
      "<a href='x://y' style='position:fixed;top:500px'>c</a></body>");
  testing::TextGraphics graphics;
  EXPECT_EQ(page.PerformLayout(96, graphics), core::Vector2(96, 40));
  // The offset changes after the layout, and the fixed box follows without a new one: 500 + 20 =
  // 520. GetLinkAt and GetLinks use the same shifted place, so their points belong to the page and
  // not to the screen.
  page.ScrollOffset = {0, 20};
  // `a` ends at 20, exactly where the visible area begins. Touching it isn't enough to be drawn,
  // so `b` comes first.
  graphics.Visible = {0, 20, 96, 600};
  page.PerformPaint(graphics);
  EXPECT_EQ(graphics.Calls.front(), "b 0 20") << "though a fixed one is the last";
  EXPECT_EQ(graphics.Calls[1], "c 0 520");
  EXPECT_EQ(page.GetLinkAt({5, 525}), "x://y");
  EXPECT_EQ(page.GetLinkAt({25, 525}), std::nullopt) << "it is as wide as its text";
  EXPECT_EQ(page.GetLinks().at(0).Places, (std::vector<core::Rect>{{0, 520, 10, 20}}));
}

// An article as operators write it, on a phone's screen.
TEST(HtmlDocument, LongArticlesFitAndScroll) {
  std::string html = "<body style='margin:0'>";
  for (int i = 0; i < 40; ++i) html += "<p>text</p>";
  html +=
      "<table width='100%'><tr><td><img src=p width='100%'></td></tr></table>"
      "<table width='100%' style='max-width:300px'><tr><td width=60>icon</td><td>long long long long long "
      "long"
      "</td></tr></table><a href='x://y' style='display:inline-block;width:200px;height:60px;"
      "background-color:#fff'>go</a><p style='position:fixed;top:10px'>fixed</p>";
  HtmlDocument page({360, 640});
  const core::Connection pictures = page.ImageLoad.Add([](HtmlImageLoadEventArgs& question) {
    question.Callback({.Image = std::make_shared<render::Texture>(1000, 500)});
  });
  page.SetHtml(html);
  testing::TextGraphics graphics;
  const core::Vector2 size = page.PerformLayout(360, graphics);
  // The picture is 1000 wide and two tables ask for the full width, yet none of them may make the
  // page wider than the screen, or it would scroll sideways.
  EXPECT_EQ(size.x, 360);
  page.PerformPaint(graphics);
  // Counts calls by their beginning, whatever their places are. The blank at the end of a word
  // such as `text ` keeps longer words from being counted.
  const auto count = [&](std::string_view word) {
    return std::ranges::count_if(graphics.Calls,
                                 [&](const std::string& call) { return call.starts_with(word); });
  };
  EXPECT_EQ(count("text "), 40);
  EXPECT_EQ(count("icon ") + count("long ") + count("go ") + count("fixed "), 1 + 6 + 1 + 1);
  const core::Rect button = page.GetLinks().at(0).Places.at(0);
  EXPECT_EQ(button.Size(), core::Vector2(200, 60));
  // This point lies just inside the lower right corner, far from the word `go`: the whole box has
  // to react, not only its text.
  EXPECT_EQ(page.GetLinkAt(button.Max() - core::Vector2{1, 1}), "x://y");

  // Calls pile up over several paints, so those of the first have to go before counting again.
  graphics.Calls.clear();
  page.ScrollOffset = {0, size.y / 2};
  graphics.Visible = {0, size.y / 2, 360, 640};
  page.PerformPaint(graphics);
  // How many paragraphs fit into the lower half's 640 depends on their default margins, so this
  // only asks for a good number of them.
  EXPECT_GT(count("text "), 10);
  EXPECT_EQ(count("fixed "), 1);
}

TEST(HtmlDocument, WidgetsTakeASizeOfTheirOwnOrThatOfTheirPage) {
  HtmlDocument page({96, 200});
  page.SetHtml("<body style='margin:0'>aaa bbb ccc</body>");
  using enum HtmlDocument::Sizing;
  // The sizes are the least, the most and the expected one. `Fixed` keeps the given 70 by 50.
  // `HeightOfPage` keeps the width of 70, where the text takes two lines, so it is 40 high, or 90
  // if at least that is asked for. `SizeOfPage` ignores both given numbers: the text is 110 wide
  // on one line, a least width of 150 enlarges that, and a most of 40 leaves one word on a line,
  // so it is 60 high.
  const std::tuple<HtmlDocument::Sizing, core::Vector2, core::Vector2, core::Vector2> cases[] = {
      {Fixed, {0, 0}, {0, 0}, {70, 50}},           {HeightOfPage, {0, 0}, {0, 0}, {70, 40}},
      {HeightOfPage, {0, 90}, {0, 0}, {70, 90}},   {SizeOfPage, {0, 0}, {0, 0}, {110, 20}},
      {SizeOfPage, {150, 0}, {200, 0}, {150, 20}}, {SizeOfPage, {0, 0}, {40, 0}, {40, 60}}};
  // One page answers all the cases in turn, so a result must not depend on the limits of the
  // layout before it.
  for (const auto& [sizing, least, most, size] : cases)
    EXPECT_EQ(page.Layout({70, 50}, least, most, sizing, testing::TextGraphics()), size);
}

TEST(HtmlDocument, ItsHostMayReplaceTheDefaultStyles) {
  // These styles take the place of the usual ones instead of adding to them: with the usual body
  // margin of 8, `a` would stand further in than 7. Of two paddings for `p`, the one combined
  // later wins, so it is 7 and not 5.
  CssData base = CssData::Parse("p{display:block;padding:5px} b{padding:9px}");
  base.Combine(CssData::Parse("p{padding:7px}"));
  HtmlDocument page({96, 200});
  testing::TextGraphics graphics;
  page.SetHtml("<p>a</p>", base);
  page.PerformLayout(96, graphics);
  page.PerformPaint(graphics);
  EXPECT_EQ(graphics.Calls, Calls{"a 7 7"});
}

// Each failure is reported, and the rest is shown.
TEST(HtmlDocument, AFailureHidesOnlyWhatFailed) {
  // Hands its work to TextGraphics but fails in two places: when it measures the word
  // `unmeasured`, which happens during layout, and when it draws a black box, which happens during
  // painting. Frames, lines and polygons are dropped, so the expected calls have none.
  struct Faulty final : PageGraphics {
    testing::TextGraphics Usual;
    static void Check(const char* fault, std::string_view text) {
      if (text == fault) throw std::runtime_error(fault);
    }
    float LineHeight(const RFont& font) const override { return Usual.LineHeight(font); }
    std::shared_ptr<const PageText> Measure(const std::string& text, const RFont& font) const override {
      Check("unmeasured", text);
      return Usual.Measure(text, font);
    }
    bool IsVisible(const core::Rect& rect) const override { return Usual.IsVisible(rect); }
    void PushClip(const core::Rect& rect) override { Usual.PushClip(rect); }
    void PopClip() override { Usual.PopClip(); }
    void DrawBox(const core::Rect& rect, const Fill& fill, const Corners& corners) override {
      // Fails before the box is passed on, so the black background leaves no call while the text
      // on it still does.
      if (fill.From == core::Color::Black) throw std::runtime_error("black");
      Usual.DrawBox(rect, fill, corners);
    }
    void DrawFrame(const core::Rect&, float, core::Color, const Corners&) override {}
    void DrawLine(core::Vector2, core::Vector2, float, core::Color, Dash) override {}
    void DrawText(const PageText& text, core::Vector2 place, core::Color color) override {
      Usual.DrawText(text, place, color);
    }
    void DrawPolygon(const std::array<core::Vector2, 4>&, core::Color) override {}
    void DrawPicture(const render::Texture& picture, const core::Rect& rect,
                     const core::Rect& part) override {
      Usual.DrawPicture(picture, rect, part);
    }
  } graphics;
  HtmlDocument page({96, 200});
  std::vector<std::pair<HtmlErrorType, std::string>> errors;
  // The handler for errors fails too, after it has noted the error. That must neither stop the
  // page nor be reported in turn, which would add entries to the list or never end.
  const core::Connection telling = page.RenderError.Add([&](const HtmlErrorEventArgs& error) {
    errors.emplace_back(error.Type, error.Message);
    throw std::runtime_error("so does this");
  });
  const core::Connection sheets =
      page.StylesheetLoad.Add([](HtmlStylesheetLoadEventArgs&) { throw std::runtime_error("no sheet"); });
  // For `p` the handler fails only after it has answered, so the picture is shown although an
  // error is reported.
  const core::Connection pictures = page.ImageLoad.Add([](HtmlImageLoadEventArgs& question) {
    question.Callback({.Image = std::make_shared<render::Texture>(10, 10)});
    if (question.Src == "p") throw std::runtime_error("no picture");
  });
  const core::Connection refreshing = page.Refresh.Add([](bool) { throw std::runtime_error("no time"); });
  page.SetHtml(
      "<link rel=stylesheet href=s><body style='margin:0'><img src=p><img src=q>"
      "<p style='margin:0'>a <b>unmeasured</b></p>"
      "<div style='overflow:hidden'><b style='background-color:black'>b</b> c</div><p "
      "style='margin:0'>d</p>");
  page.PerformLayout(96, graphics);
  page.PerformPaint(graphics);
  using enum HtmlErrorType;
  // The errors come in the order of the work: loading, layout, painting. The stylesheet causes two
  // of them, one for the failed handler and one because no sheet was found in the end.
  EXPECT_EQ(errors, (std::vector<std::pair<HtmlErrorType, std::string>>{
                        {CssParsing, "Failed stylesheet load event: no sheet"},
                        {CssParsing, "No stylesheet found by path: s"},
                        {General, "Failed refresh request: no time"},
                        {Image, "Failed image load event: no picture"},
                        {Layout, "Exception in box layout: unmeasured"},
                        {Paint, "Exception in box paint: black"}}));
  // The paragraph keeps its height of 20 although one of its words is lost, so the next box starts
  // at 30. `pop` has to come even after a failure within the clipped box, or `d` would be clipped
  // as well.
  EXPECT_EQ(graphics.Usual.Calls, (Calls{"picture 0 0 10 10", "picture 20 0 10 10", "a 0 10",
                                         "clip 0 30 96 20", "b 0 30", "c 20 30", "pop", "d 0 50"}));
}

// Any input is drawn or left out, but does no harm.
TEST(HtmlDocument, SurvivesDamagedPages) {
  // Combines things that are hard to lay out together, such as a table within a cell, a rowspan of
  // 3 in a table of two rows, a block inside inline elements and a fixed box, all on a page that
  // runs from right to left.
  const std::string page =
      R"(<html><head><style>td {width: 20%; padding: 3px} .a {position: absolute; left: 5%}
</style></head><body dir=rtl><ol start=3><li>one</li><li>two <i>x<div class=a>y</div>z</i></li></ol><hr width=50%>
<table border=1 width=100%><col span=2><tr><td colspan=2 rowspan=3>a b<table><tr><td>c</td></tr></table></td></tr>
<tr><td nowrap>d <img src=a.png height=40></td></tr></table><pre>e  f
g</pre><a href="x://y"><p style="text-align: justify">h i j</p></a><br><br><div style="position: fixed; top: 5vh">k</div>
<ul style="list-style-type: hebrew"><li style="border: 2px inset; background-image: url(b.png);">l</li></ul>
<iframe src="c" width=20></iframe></body></html>)";
  // The fixed seed gives the same pages in every run, so a failure can be repeated. Heights,
  // damage and widths come from one sequence, and so an added or moved use of `random` changes all
  // pages after it.
  core::SeededRandom random(11);
  for (int i = 0; i < 2'000; ++i) {
    HtmlDocument document({96, 200});
    // Heights go from 0 to 99 and the widths below from 0 to 299, so some are smaller than a line
    // or a letter, and a width of 0 sets no limit at all.
    document.Pages.Height = float(random.Next() % 100);
    document.SetHtml(Damaged(page, random));
    testing::TextGraphics graphics;
    document.PerformLayout(float(random.Next() % 300), graphics);
    document.PerformPaint(graphics);
    // The answers are dropped: what makes this test fail is an exception or a crash, not a wrong
    // result.
    document.GetLinks();
    document.GetLinkAt({10, 10});
    document.GetHtml(HtmlGenerationStyle::Inline);
  }
}

TEST(HtmlDocument, AnswersWhatStandsWhere) {
  HtmlDocument page({96, 200});
  std::string clicked;
  std::optional<core::Vector2> scrolled;
  const core::Connection clicks = page.LinkClicked.Add([&](HtmlLinkClickedEventArgs& click) {
    // `at` throws if there is no title, so the calls below have to give one. The joined text shows
    // which click came last and that its attributes came along.
    clicked = click.Link + click.Attributes.at("title");
    click.Handled = click.Link == "#handled";
  });
  const core::Connection scrolls = page.ScrollChange.Add([&](core::Vector2 place) { scrolled = place; });
  page.SetHtml(
      "<body style='margin:0' lang=en><a href='x://y'>bb</a><table><tr><td id=Cell "
      "title=t>c</td></tr></table>");
  page.PerformLayout(96, testing::TextGraphics());
  EXPECT_EQ(page.GetLinkAt({5, 5}), "x://y");
  EXPECT_EQ(page.GetLinkAt({25, 5}), std::nullopt);
  // The table follows the line of 20 and has a spacing of 2, so the cell covers 2 to 12 across and
  // 22 to 42 down, and this point is in it. The cell has the title itself, but the language is
  // only set on the body, so outer elements are asked if the inner ones have no answer.
  EXPECT_EQ(page.GetAttributeAt({5, 25}, "title"), "t");
  EXPECT_EQ(page.GetAttributeAt({5, 25}, "lang"), "en");
  // The page writes the id as `Cell`, so upper and lower case make no difference.
  EXPECT_EQ(page.GetElementRectangle("cell"), (core::Rect{2, 22, 10, 20}));
  EXPECT_EQ(page.GetElementRectangle("other"), std::nullopt);
  // The handler marks this link as handled, which keeps the document from looking for its target.
  // It leaves `#cell` alone, so the document then asks for scrolling to that element's upper left
  // corner.
  page.HandleLinkClicked("#handled", {{"title", "1"}});
  EXPECT_EQ(scrolled, std::nullopt);
  page.HandleLinkClicked("#cell", {{"title", "2"}});
  EXPECT_EQ(scrolled, core::Vector2(2, 22));
  EXPECT_EQ(clicked, "#cell2");
}

TEST(HtmlDocument, LinksLeadToThingsWithoutAPlaceToo) {
  HtmlDocument page({96, 200});
  page.SetHtml(
      "<body style='margin:0'>a<br><a id=anchor></a>bb<p style='margin:0'>c</p><a id=heading></a><h1 "
      "style='margin:10px 0'>d</h1><table style='border-spacing:0'><tr id=row><td>e</td></tr></table><i "
      "id=hidden style='display:none'>f</i>g<i id=end></i>");
  EXPECT_EQ(page.GetElementRectangle("anchor"), std::nullopt) << "before the first layout";
  page.PerformLayout(96, testing::TextGraphics());
  // Empty elements take the top of what stands beside or after them. `anchor` gets the second line
  // at 20, and `heading` gets 70 instead of 60, since the heading's margin of 10 is left out. The
  // heading ends at 90, and another 10 of margin puts `row` at 100. `end` has nothing after it and
  // shares the line of `g` at 120.
  const std::pair<const char*, float> tops[] = {{"anchor", 20}, {"heading", 70}, {"row", 100}, {"end", 120}};
  // A missing place turns into an empty rectangle with a top of 0, which none of the cases
  // expects, so it fails as well.
  for (const auto& [id, top] : tops)
    EXPECT_EQ(page.GetElementRectangle(id).value_or(core::Rect()).y, top) << id;
  // An element that isn't displayed has no place, not even that of the text after it.
  EXPECT_EQ(page.GetElementRectangle("hidden"), std::nullopt);
}

TEST(HtmlDocument, LinksKnowTheirPlaces) {
  HtmlDocument page({96, 200});
  // The first link starts at 20, behind `a` and a space. `bb cc` ends at 70, but `dd` would end at
  // 100, beyond 96, and wraps. So the link has two places, one on each line, and the space between
  // its words belongs to the first.
  page.SetHtml(
      "<body style='margin:0'>a <a href='x://y'>bb cc dd</a><div style='height:0px;overflow:hidden'><a "
      "href='cut'>f</a></div><a href='z'><div>e</div></a>");
  page.PerformLayout(96, testing::TextGraphics());
  const auto links = page.GetLinks();
  // Stops here if the number is wrong, since the links are then read by index.
  ASSERT_EQ(links.size(), 3u);
  EXPECT_EQ(links[0].Address, "x://y");
  EXPECT_EQ(links[0].Text, "bb cc dd");
  EXPECT_EQ(links[0].Places, (std::vector<core::Rect>{{20, 0, 50, 20}, {0, 20, 20, 20}}));
  // A link that is clipped away completely stays in the list and only loses its places.
  EXPECT_TRUE(links[1].Places.empty()) << "nobody sees it";
  // A block within a link takes the whole width, so the place is 96 wide although the letter is
  // only 10.
  EXPECT_EQ(links[2].Places, (std::vector<core::Rect>{{0, 40, 96, 20}}));
  EXPECT_EQ(page.GetLinkAt({5, 45}), "z");
}

}  // namespace
}  // namespace platform
