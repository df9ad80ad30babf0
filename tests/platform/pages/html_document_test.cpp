#include "platform/pages/html_document.h"

#include <gtest/gtest.h>

#include "platform/pages/damaged_page.h"
#include "platform/pages/text_graphics.h"

namespace platform {
namespace {

using Calls = std::vector<std::string>;

Calls Draw(std::string_view html, float width = 96) {
  HtmlDocument page({int(width), 200});
  page.SetHtml(html);
  testing::TextGraphics graphics;
  page.PerformLayout(width, graphics);
  page.PerformPaint(graphics);
  return graphics.Calls;
}

TEST(HtmlDocument, WordsFlowIntoLinesAndBlocks) {
  const std::pair<const char*, Calls> cases[] = {
      {"<body><p style='margin:0'>aaa <b>bbb</b> ccc<br>dd</p>ee<div>f</div>",
       {"aaa 8 8", "bbb 48 8", "ccc 8 28", "dd 8 48", "ee 8 68", "f 8 88"}},
      // No text is lost where a block stands in an inline element.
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
      // Twice, and the first time as letters are measured.
      {"<body style='margin:0;'><span style='word-spacing:4px'>a b</span>", {"a 0 0", "b 27 0"}},
      {"<body style='margin:0'><div style='width:100%;padding:5px;background-color:#ffffff'>a</div>",
       {"box 0 0 96 30", "a 5 5"}},
      {"<body style='margin:0'>a<img width=30 height=40>b</body>", {"a 0 0", "b 50 0"}},
  };
  for (const auto& [html, calls] : cases) EXPECT_EQ(Draw(html), calls) << html;
}

TEST(HtmlDocument, TablesPutThingsSideBySide) {
  const std::pair<const char*, Calls> cases[] = {
      // The middle column gets what the others leave, and cells stand in the middle of their row.
      {"<table style='width:100%;border-spacing:0'><tr><td width='30'>a</td><td>bb bb bb bb</td><td "
       "width='20'>c</td></tr></table>",
       {"a 0 10", "bb 30 0", "bb 60 0", "bb 30 20", "bb 60 20", "c 80 10"}},
      {"<table style='border-spacing:0'><tr><td rowspan=2>a</td><td>b</td></tr><tr><td>c</td></tr></table>",
       {"a 0 10", "b 10 0", "c 10 20"}},
      {"<table style='border-spacing:0'><tr><td "
       "colspan=2>aaaa</td></tr><tr><td>b</td><td>c</td></tr></table>",
       {"aaaa 0 0", "b 0 20", "c 20 20"}},
      // A table in a cell needs room for all of its columns.
      {"<table style='border-spacing:0'><tr><td>a</td><td><table "
       "style='border-spacing:0'><tr><td>bbb</td><td>ccc</td></tr></table></td></tr></table>",
       {"a 0 0", "bbb 10 0", "ccc 40 0"}},
      {"<table style='border-spacing:0'><tr><td width='1000000000'>a</td><td>b</td></tr></table>",
       {"a 0 0", "b 90 0"}},
      {"<table style='border-spacing:0'><col span=2000000000><tr><td colspan=2000000000 "
       "rowspan=2000000000>a</td></tr></table>",
       {"a 0 0"}},
  };
  for (const auto& [html, calls] : cases)
    EXPECT_EQ(Draw(std::string("<body style='margin:0'>") + html, 100), calls) << html;
}

TEST(HtmlDocument, OnPaperRowsAndWordsStandOnOnePage) {
  HtmlDocument page({96, 200});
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
  EXPECT_EQ(page.PerformLayout(0, testing::TextGraphics()), core::Vector2(120, 44));
}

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

// Whatever somebody sends, it is drawn or left out.
TEST(HtmlDocument, SurvivesDamagedPages) {
  const std::string page =
      R"(<html><head><style>td {width: 20%; padding: 3px} .a {position: absolute; left: 5%}
</style></head><body dir=rtl><ol start=3><li>one</li><li>two <i>x<div class=a>y</div>z</i></li></ol><hr width=50%>
<table border=1 width=100%><col span=2><tr><td colspan=2 rowspan=3>a b<table><tr><td>c</td></tr></table></td></tr>
<tr><td nowrap>d <img src=a.png height=40></td></tr></table><pre>e  f
g</pre><a href="x://y"><p style="text-align: justify">h i j</p></a><br><br></body></html>)";
  core::SeededRandom random(11);
  for (int i = 0; i < 2'000; ++i) Draw(Damaged(page, random), float(random.Next() % 300));
}

TEST(HtmlDocument, LinksKnowTheirPlaces) {
  HtmlDocument page({96, 200});
  page.SetHtml("<body style='margin:0'>a <a href='x://y'>bb cc dd</a><a href='z'><div>e</div></a>");
  page.PerformLayout(96, testing::TextGraphics());
  const auto links = page.GetLinks();
  ASSERT_EQ(links.size(), 2u);
  EXPECT_EQ(links[0].Address, "x://y");
  EXPECT_EQ(links[0].Text, "bb cc dd");
  EXPECT_EQ(links[0].Places, (std::vector<core::Rect>{{20, 0, 50, 20}, {0, 20, 20, 20}}));
  EXPECT_EQ(links[1].Places, (std::vector<core::Rect>{{0, 40, 96, 20}}));
}

}  // namespace
}  // namespace platform
