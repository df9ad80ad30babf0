/*
 * Parses small pages into box trees and checks their structure, words, styles and fonts. Page runs
 * the parser for a 1080 by 1920 screen, owns the resulting tree and finds boxes by tag name, while
 * Describe() turns a tree into one line of text for comparison. Most tests write a snippet of
 * HTML, look up one box and compare the value that the cascade, inheritance or a shorthand left
 * there. The last two feed the parser extreme nesting and randomly damaged pages.
 */
#include "platform/pages/dom_parser.h"

#include "engine/core/text.h"
#include "platform/pages/damaged_page.h"

namespace platform {
namespace {

// Describes the tree: <p>Hello <b>you</b></p> is "p('Hello ' b('you'))".
std::string Describe(const CssBox& box) {
  // A box without a tag is a text, unless it has no parent: then it is the root, which shows only
  // its contents.
  if (!box.Tag() && box.ParentBox()) return "'" + box.Text() + "'";
  std::vector<std::string> inside;
  for (const auto& child : box.Boxes()) inside.push_back(Describe(*child));
  const std::string content = core::Join(inside, " ");
  return !box.Tag() ? content : box.Tag()->Name + (content.empty() ? "" : "(" + content + ")");
}

// Keeps the tree alive for the boxes it hands out, so a reference from operator[] is valid only as
// long as its Page. The name asked for must occur in the page, because the result of Find() is
// dereferenced unchecked.
struct Page {
  explicit Page(std::string_view html, std::string_view media = "portrait")
      : root(DomParser({1080, 1920}).GenerateCssTree(html, media)) {}

  const CssBox& operator[](std::string_view name) const { return *Find(*root, name); }
  // Searches depth first, the box itself before its children, so the first match in document order
  // wins.
  static const CssBox* Find(const CssBox& box, std::string_view name) {
    if (box.IsTag(name)) return &box;
    for (const auto& child : box.Boxes())
      if (const CssBox* found = Find(*child, name)) return found;
    return nullptr;
  }

  const std::unique_ptr<CssBox> root;
};

TEST(DomParserTest, ReadsMarkUpThatPeopleWrite) {
  // A closing tag that matches nothing still ends the open paragraph, and text after the last tag
  // goes to the root even if an element is open. Blanks between blocks vanish but stay between
  // inline elements. A tag cut off by the end of the input is dropped, and so is a lone "<", which
  // splits the text around it.
  const std::pair<const char*, const char*> cases[] = {
      {"<p>Hello <b>you</b></p>", "p('Hello ' b('you'))"},
      {"<div><br><img src='a.png'/>text</div>", "div(br img 'text')"},
      {"<p>one</span>two</p>", "p('one') 'two'"},
      {"<p>unclosed text", "p 'unclosed text'"},
      {"<!DOCTYPE html><!-- <p>gone</p> --><P>x</P>", "p('x')"},
      {"<style>p > b{color:#f00}</style>", "style('p > b{color:#f00}')"},
      {"<div>\n  <p>a</p>\n  <p>b</p>\n</div>", "div(p('a') p('b'))"},
      {"<p><b>a</b> <i>b</i></p>", "p(b('a') ' ' i('b'))"},
      {"<p>a < b</p>", "p('a ' ' b')"},
      {"<p>a</p><", "p('a')"},
      {"<p>a</p><!", "p('a')"},
      {"<p title", ""},
      {"<style>p{", "style"},
      {"", ""}};
  for (const auto& [html, tree] : cases) EXPECT_EQ(Describe(*Page(html).root), tree) << html;
}

TEST(DomParserTest, ReadsAttributes) {
  // Mixes a bare attribute, three ways of quoting, a missing blank after a closing quote and
  // blanks around "=".
  const Page page(R"(<input disabled name="x"title=Tom&amp;Jerry endDateTime='2030-01-01' href = a/b />)");
  const CssBox& box = page["input"];
  EXPECT_TRUE(box.Disabled());
  EXPECT_EQ(box.GetAttribute("name"), "x");
  EXPECT_EQ(box.GetAttribute("title"), "Tom&Jerry");
  EXPECT_EQ(box.GetAttribute("endDateTime"), "2030-01-01");
  EXPECT_EQ(box.HrefLink(), "a/b");
  // A missing attribute reads as an empty string.
  EXPECT_EQ(box.Src(), "");
}

TEST(DomParserTest, CutsTextsIntoWords) {
  // Writes each word of the paragraph's text in brackets, with "_" where it has a space before or
  // after it. "[a]_[b]" therefore means two words with a space between them, "[a][b]" two that
  // touch.
  const auto words = [](std::string_view style, std::string_view text) {
    const Page page("<p style='" + std::string(style) + "'>" + std::string(text) + "</p>");
    std::string all;
    for (const CssRect& word : page["p"].Boxes().at(0)->Words())
      all += (word.HasSpaceBefore ? "_[" : "[") + word.Text + (word.HasSpaceAfter ? "]_" : "]");
    return all;
  };
  EXPECT_EQ(words("", " a  b\r\nc"), "_[a]_[b]_[c]");
  // With pre, a run of blanks is a word of its own and \r\n becomes a single \n. With pre-line,
  // only the line break is kept as a word.
  EXPECT_EQ(words("white-space: pre", "a  b\r\nc"), "[a][  ][b][\n][c]");
  EXPECT_EQ(words("white-space: pre-line", "a  b\nc"), "[a]_[b]_[\n][c]");
  // A line may break after a hyphen, so the hyphen stays with the first part. Japanese characters
  // are words of their own without any blank between them.
  EXPECT_EQ(words("", "well-known"), "[well-][known]");
  EXPECT_EQ(words("", "日本 a"), "[日][本]_[a]");
  EXPECT_EQ(words("word-break: break-all", "ab"), "[a][b]");
  // Entities are decoded once only, so &amp;lt; ends as &lt; and not as "<". Unknown names stay as
  // written. 1114112 is 0x110000, one past the last Unicode code point, and yields nothing. A
  // non-breaking space doesn't split its word.
  EXPECT_EQ(words("", "&#65;&#x42;&#X43; &Alpha;&alpha; a&nbsp;b &amp;lt; &COPY; &NoName; &#1114112;&#; R&D"),
            "[ABC]_[Αα]_[a b]_[&lt;]_[©]_[&NoName;]_[&#;]_[R&D]");
  // Joins the words again with spaces only where the text had them: none after "well-", and none
  // at the ends.
  EXPECT_EQ(Page("<p> well-known 日本 </p>")["p"].Boxes().at(0)->WordsText(), "well-known 日本");
}

TEST(DomParserTest, StylesCountInTheirOrder) {
  // The brace inside the comment must not open a block. The hover and focus rule must not reach
  // the plain p, and the invalid #xyz and red in the last rule must leave earlier values alone.
  const std::string sheet = R"(<style>
    /* a comment { */ * {color: #000001} p {color: #000002} .a {color: #000003} p.b {color: #000004}
    #c {color: #000005} div > p {width: 10%} div p {height: 20%} .x P {left: 1%} li > div p {top: 1%}
    a {left: 3%} p:hover, p:focus {color: #ffffff} p {color: #xyz; width: red}</style>)";
  const auto color = [&](const char* html) { return Page(sheet + html)["p"].Color; };
  // From here on the winner gets stronger step by step: tag over "*", class over tag, id over
  // class, the color attribute over the sheet, and the style attribute over that.
  EXPECT_EQ(color("<p>"), "#000002");
  // The two blanks between the class names are harmless, and .a wins although p.b stands later in
  // the sheet.
  EXPECT_EQ(color("<p class='b  a'>"), "#000003");
  // Ids match whatever their case: C finds #c.
  EXPECT_EQ(color("<p class='a b' id=C>"), "#000005");
  EXPECT_EQ(color("<p id=c color='#000006'>"), "#000006");
  EXPECT_EQ(color("<p color='#000006' style='color: #000007 !important'>"), "#000007");

  // The span stands between div and p, so "div > p" fails and the width stays auto, while "div p"
  // still applies. Without an li around the div, "li > div p" fails too.
  const Page page(sheet + "<div class='x'><span><p></p></span></div>");
  EXPECT_EQ(page["p"].Width, "auto");
  EXPECT_EQ(page["p"].Height, "20%");
  EXPECT_EQ(page["p"].Left, "1%");
  EXPECT_EQ(page["p"].Top, "auto");
  // The ancestor step .x matches a div whose class is x, but not one with the classes x y.
  EXPECT_EQ(Page(sheet + "<div class='x y'><p>")["p"].Left, "auto");
  EXPECT_EQ(Page(sheet + "<div><p>")["p"].Width, "10%");
  // The rule for a reaches only anchors that have an href.
  EXPECT_EQ(Page(sheet + "<a>")["a"].Left, "auto");
  EXPECT_EQ(Page(sheet + "<a href=x>")["a"].Left, "3%");
}

TEST(DomParserTest, OrientationsHaveStylesOfTheirOwn) {
  // The print block applies to neither orientation. The rule after it must still be read, which
  // shows that the block's inner braces are matched correctly.
  const char* html = R"(<style>p {left: 1%} @media (orientation: landscape) {p {left: 2%} b {left: 3%}}
    @media print {p {left: 4%}} p {top: 5%}</style><p><b>)";
  EXPECT_EQ(Page(html, "portrait")["p"].Left, "1%");
  EXPECT_EQ(Page(html, "landscape")["p"].Left, "2%");
  // This rule exists only inside the landscape block, so there is no general one that it could
  // have come from.
  EXPECT_EQ(Page(html, "landscape")["b"].Left, "3%");
  EXPECT_EQ(Page(html, "portrait")["p"].Top, "5%");
}

TEST(DomParserTest, ShorthandsSetWhatTheyStandFor) {
  // Each row is a style, the property to read and its expected value. Three margins mean top, both
  // sides, bottom. Only the first font family is kept, in lower case and without quotes. The
  // semicolon inside url() doesn't end the declaration, and in the last row the broken
  // declarations don't stop the valid one after them.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"margin: 1px 2px 3px", "margin-left", "2px"},
      {"margin: 1px 2px 3px", "margin-bottom", "3px"},
      {"padding: 1px 2px", "padding-bottom", "1px"},
      {"border: 2px dashed #333", "border-left-color", "#333"},
      {"border: 2px dashed #333", "border-top-style", "dashed"},
      {"border-top: thick", "border-top-width", "thick"},
      {"border-top: thick", "border-top-style", "none"},
      {"font: bold 12px/30px Georgia, serif", "font-family", "georgia"},
      {"font: bold 12px/30px Georgia, serif", "font-weight", "bold"},
      {"font: bold 12px/30px Georgia, serif", "line-height", "30px"},
      {"font: 12px/1.5 arial", "font-size", "medium"},
      {"font-family: \"Lato Black\", arial", "font-family", "lato black"},
      {"background-image: url( 'Img/Bg.png' )", "background-image", "Img/Bg.png"},
      {"background-image: url(data:image/png;base64,AA==); left: 1%", "background-image",
       "data:image/png;base64,AA=="},
      {"background-image: url(data:image/png;base64,AA==); left: 1%", "left", "1%"},
      {"corner-radius: 1px 2px 3px", "corner-ne-radius", "1px"},
      {"corner-radius: 1px 2px 3px", "corner-sw-radius", "0"},
      {"corner-radius: 10%", "corner-ne-radius", "0"},
      {"color: Red", "color", "red"},
      {"color: reddish", "color", "black"},
      {"width: AUTO", "width", "auto"},
      {"width: 100", "width", "100"},
      {"width: 50", "width", "auto"},
      {"text-shadow: none; font-family: ''; color: red; : x; left; top: 1%", "top", "1%"}};
  // The style is put into an attribute with double quotes, so its own double quotes are written as
  // &quot; and come back when the attribute is decoded.
  for (const auto& [style, name, value] : cases)
    EXPECT_EQ(Page("<p style=\"" + core::Replace(style, "\"", "&quot;") + "\">")["p"].GetPropertyValue(name),
              value)
        << style << " / " << name;
}

TEST(DomParserTest, FontsAreRelativeToThoseOfTheParent) {
  // The parent has 20 points: 2em is 40, 3ex is 3 * 10 = 30, 150% is 30 and larger adds 2. 16px
  // becomes 12 points. A tiny size such as 0.5pt, or a number without a unit, gives 11.
  const std::tuple<const char*, float, bool> cases[] = {{"", 20, false},
                                                        {"font-size: 16px", 12, false},
                                                        {"font-size: 7vw", 70, false},
                                                        {"font-size: 2em", 40, false},
                                                        {"font-size: 3ex", 30, false},
                                                        {"font-size: 150%", 30, false},
                                                        {"font-size: larger", 22, false},
                                                        {"font-size: large", 13, false},
                                                        {"font-size: 0.5pt", 11, false},
                                                        {"font-size: 12", 11, false},
                                                        {"font-weight: 600", 20, true},
                                                        {"font-weight: lighter", 20, false}};
  for (const auto& [style, size, isBold] : cases) {
    const Page page("<div style='font-size: 20pt'><span style='" + std::string(style) +
                    "'>text</span></div>");
    const RFont& font = page["span"].Boxes().at(0)->ActualFont();  // the text's own font
    EXPECT_FLOAT_EQ(font.Size, size) << style;
    EXPECT_EQ(font.Bold, isBold) << style;
    EXPECT_EQ(font.Family, "default");
  }
  // An em is as high as the font: 20 points are 26.7 pixels.
  const Page page("<div style='font-size: 15pt; line-height: 1.5; text-indent: 2em'><p>a</p></div>");
  // 15 points are 15 / 0.75 = 20 pixels, so 1.5 lines are 30px and 2em are 40px. The paragraph
  // inherits these finished lengths from the div.
  EXPECT_EQ(page["p"].LineHeight, "30px");
  EXPECT_EQ(page["p"].TextIndent, "40px");
}

TEST(DomParserTest, ShadowsAreOneOrAnOutline) {
  // The style is on the div and the shadow is read from the paragraph, so this also checks that
  // shadows are inherited.
  const auto shadow = [](const char* style) {
    return Page("<div style='text-shadow: " + std::string(style) + "'><p>a</p></div>")["p"].TextShadows();
  };
  EXPECT_FALSE(shadow("none"));
  // Of two shadows the first is used, as a plain drop shadow.
  const auto drop = shadow("0px 3px #0a2358, 1px 1px #fff");
  EXPECT_FALSE(drop->Outline);
  EXPECT_EQ(drop->Color, "#0a2358");
  EXPECT_EQ(drop->Size, (core::Vector2{0, 3}));
  // Four shadows are taken as an outline, with one width for both directions. Here it comes to 3,
  // not to the largest offset of 9.
  const auto outline = shadow("1px 0 #111, 2px 0 #111, 3px 0 #111, 9px 0 #111");
  EXPECT_TRUE(outline->Outline);
  EXPECT_EQ(outline->Size, (core::Vector2{3, 3}));
  // The numbers are taken as they stand: 0.5vw isn't converted to pixels.
  EXPECT_EQ(shadow("0.5vw 2vh #111")->Size, (core::Vector2{0.5f, 2})) << "whatever the unit";
}

TEST(DomParserTest, AttributesOfTables) {
  // The table's attributes reach its cells: cellpadding becomes their padding, and any border
  // gives them a solid line of 1px, whatever the table's own width. The display style on the td
  // must not stop it from being a cell.
  const Page page(
      "<table border=2 cellpadding=5 width=50><tr><td align=center style='display: "
      "block'>x</td></tr></table>");
  EXPECT_EQ(page["table"].BorderTopWidth, "2px");
  EXPECT_EQ(page["table"].Width, "50px");
  EXPECT_EQ(page["td"].BorderLeftWidth, "1px");
  EXPECT_EQ(page["td"].BorderLeftStyle, "solid");
  EXPECT_EQ(page["td"].PaddingTop, "5px");
  EXPECT_EQ(page["td"].TextAlign, "center");
  EXPECT_EQ(page["td"].Display, "table-cell");
  // A border of 0 counts as no border, for the cells too.
  EXPECT_EQ(Page("<table border=0><tr><td>")["td"].BorderLeftStyle, "none");
  const Page heading("<table border=1><tr><th><b>x</b></th></tr></table>");
  EXPECT_EQ(heading["th"].BorderLeftStyle, "solid");
  // The border goes to the cells and no deeper into their contents.
  EXPECT_EQ(heading["b"].BorderLeftStyle, "none");
}

TEST(DomParserTest, DeeplyNestedPagesAreRead) {
  std::string html;
  // With 100,000 levels, code that calls itself once per level could exhaust the stack, whether it
  // reads, styles or frees the tree. The lookup below stops at the outermost b, so the test's own
  // recursive Find() stays shallow.
  for (int i = 0; i < 100'000; ++i) html += "<b>";
  EXPECT_TRUE(Page(html)["b"].IsInline());
}

// Any input becomes some tree.
TEST(DomParserTest, SurvivesDamagedPages) {
  // Holds a bit of everything: placeholders in braces, a media block, shorthands, entities,
  // comments, a table and attributes with and without quotes, so that damage can strike in many
  // states of the parser.
  const std::string page = R"(<html><head><style>
body {text-align: center; font-family: lato black; color: #0b1f4b} /* all */
.panel {width: 88vw; height: 106vw; background-image: url({{panel}})} .title, .art > a {position: absolute}
@media (orientation: portrait) {.title {left: 5%; font: bold 7vw/2em a, b; text-shadow: 0px 3px #0a2358}}
</style></head><body><img src="a.png" style="height: 100%; corner-radius: 1px 2px"><div class="panel title">
<p class="text">Three &amp; more&#x20;matches</p><!-- x --><table border=1><tr><td>1</td></tr></table>
<button id="trigger-offer-1" disabled>{{price}}</button></div></body></html>)";
  // The fixed seed gives the same damaged pages on each run, and a failure prints the page that
  // caused it.
  core::SeededRandom random(7);
  for (int i = 0; i < 2'000; ++i) {
    const std::string damaged = Damaged(page, random);
    EXPECT_TRUE(Page(damaged).root) << damaged;
  }
}

}  // namespace
}  // namespace platform
