#include "platform/pages/selection_handler.h"

#include "engine/core/engine_test.h"
#include "platform/pages/html_document.h"
#include "platform/pages/text_graphics.h"

namespace platform {
namespace {

struct FakeControl final : PageControl {
  const PageGraphics& Graphics() const override { return graphics; }
  device::IClipboard& Clipboard() override { return *clipboard; }
  std::string Language() const override { return language; }
  bool IsDown(MouseButton button) const override { return pressed == button; }
  void SetCursor(Cursor to) override { cursor = to; }
  void ShowContextMenu(const std::vector<MenuItem>& items) override { menu = items; }
  void DragOut(const std::string& html, const std::string& plainText) override {
    dragged = html + "|" + plainText;
  }
  void Copy(const std::string& html, const std::string& plainText) override {
    copied = html + "|" + plainText;
  }
  void CopyImage(const render::Texture&) override { throw std::runtime_error("no room"); }
  void SaveImage(const render::Texture&, const std::string& fileName) override { saved = fileName; }

  std::string Menu() const {
    std::string text;
    for (const MenuItem& item : menu) text += (item.IsEnabled ? "+" : "-") + item.Text + " ";
    return text;
  }

  testing::TextGraphics graphics;
  std::shared_ptr<device::IClipboard> clipboard = device::MakeClipboard();
  std::string language = "en", copied, dragged, saved;
  std::optional<MouseButton> pressed;
  Cursor cursor = Cursor::Default;
  std::vector<MenuItem> menu;
};

class SelectionHandlerTest : public core::EngineTest {
 protected:
  using Button = PageControl::MouseButton;

  void Show(const std::string& body) {
    page.SetHtml("<html><body style='margin:0'>" + body + "</body></html>");
    page.PerformLayout(100, control.graphics);
  }
  void Press(core::Vector2 place, Button button = Button::Left) {
    control.pressed = button;
    page.HandleMouseDown(control, place);
  }
  void Release(core::Vector2 place) { page.HandleMouseUp(*std::exchange(control.pressed, {}), place); }
  std::string Drag(core::Vector2 from, core::Vector2 to) {
    core::Frame::Step(1);   // avoids a double click
    page.ClearSelection();  // otherwise the selection would be dragged
    Press(from);
    page.HandleMouseMove(control, from);
    page.HandleMouseMove(control, to);
    Release(to);
    return page.SelectedText();
  }

  FakeControl control;
  HtmlDocument page{{100, 100}};
};

TEST_F(SelectionHandlerTest, SelectsFromOnePlaceToAnother) {
  Show(
      "<p style='margin:0'>abcd <b>efg</b></p><table style='border-spacing:0'><tr><td>hi</td><td>jk</td></tr>"
      "</table>");
  const std::tuple<core::Vector2, core::Vector2, const char*> cases[] = {
      {{10, 5}, {30, 5}, "bc"},          {{30, 5}, {10, 5}, "bc"}, {{25, 5}, {65, 5}, "cd e"},
      {{60, 5}, {30, 35}, "fg\n\nhi j"}, {{10, 5}, {11, 8}, ""},  // counts as a click
      {{20, 5}, {95, 5}, "cd efg"},                               // ends beside the text
  };
  for (const auto& [from, to, text] : cases) EXPECT_EQ(Drag(from, to), text);
  Show("<div>ab<p> cd</p>\n<pre>  ef</pre></div>");
  page.HandleKeyDown(control, 'A', true);
  EXPECT_EQ(page.SelectedText(), "ab\ncd\n\n  ef") << "as it shows";
  Show("<b>ab</b> cdef<div style='height:60px'></div>");
  EXPECT_EQ(Drag({5, 5}, {25, 5}), "") << "a gap is nowhere";
  EXPECT_EQ(Drag({15, 5}, {5, 70}), "b cdef") << "below all";
}

TEST_F(SelectionHandlerTest, CopiesAndDragsOut) {
  Show("ab <b title='\"x\"'>cd</b> <i>ef</i>");
  page.HandleKeyDown(control, 'A', true);
  page.HandleKeyDown(control, 'C', true);
  EXPECT_TRUE(control.copied.ends_with("|ab cd ef") && control.copied.find(">cd</b>") != std::string::npos)
      << control.copied;
  page.IsSelectionEnabled = false;
  EXPECT_EQ(page.SelectedText() + page.SelectedHtml(), "");
  page.IsSelectionEnabled = true;
  page.HandleMouseDoubleClick({100, 5});
  Press({35, 5});
  core::Frame::Step(0.3f);
  page.HandleMouseMove(control, {50, 5});
  EXPECT_NE(control.dragged.find("<b title=\"&quot;x&quot;\">cd</b>"), std::string::npos) << control.dragged;
  Release({50, 5});
  EXPECT_EQ(page.SelectedText(), "") << "a click deselects";
  page.HandleMouseDoubleClick({35, 5});
  EXPECT_EQ(page.SelectedHtml(),
            "<html><body style=\"margin-top: 0; margin-right: 0; margin-bottom: 0; margin-left: 0;\">"
            "<!--StartFragment--><b title=\"&quot;x&quot;\">cd</b><!--EndFragment--></body></html>");
}

TEST_F(SelectionHandlerTest, HasAMenuForWhatIsUnderTheMouse) {
  std::string followed;
  const core::Connection clicks =
      page.LinkClicked.Add([&](HtmlLinkClickedEventArgs& click) { followed = click.Link; });
  Show("<a href='x://y'>ab</a> cd<br><img src='a/b.png?c' width=30 height=30>");
  Press({5, 5}, Button::Right);
  EXPECT_EQ(control.Menu(), "+Open link +Copy link address - -Copy +Select all ");
  control.menu[0].OnClick();
  control.menu[1].OnClick();
  EXPECT_EQ(followed + control.clipboard->Text(), "x://yx://y");
  control.language = "de-AT";
  Press({35, 5}, Button::Right);
  EXPECT_EQ(control.Menu(), "-Kopieren +Alle auswählen ");
  control.menu[1].OnClick();
  EXPECT_EQ(page.SelectedText(), "ab cd");
  Press({10, 35}, Button::Right);
  EXPECT_EQ(control.Menu(),
            "-Bild speichern unter... +Bild-URL kopieren -Bild kopieren - +Kopieren +Alle auswählen ");
  page.SetHtml("");
  control.menu[5].OnClick();  // the page is gone, so nothing happens
  std::string problem;
  const core::Connection errors =
      page.RenderError.Add([&](const HtmlErrorEventArgs& error) { problem = error.Message; });
  const core::Connection asked = page.ImageLoad.Add([](HtmlImageLoadEventArgs& question) {
    question.Callback({.Image = std::make_shared<render::Texture>(30, 30)});
  });
  Show("<img src=a>");
  Press({10, 15}, Button::Right);
  control.menu[2].OnClick();
  EXPECT_EQ(problem, "Failed to copy image to clipboard: no room");
  control.language = "en";
  for (const auto& [host, text] : {std::pair("youtube.com", "+Open video "), {"a.b", "+Open link "}}) {
    Show("<iframe src='http://" + std::string(host) + "/embed/1'></iframe>");
    Press({5, 5}, Button::Right);
    EXPECT_TRUE(control.Menu().starts_with(text)) << control.Menu();
  }
}

TEST_F(SelectionHandlerTest, ClicksFollowLinksAndTheCursorSaysSo) {
  int clicked = 0;
  const core::Connection clicks = page.LinkClicked.Add([&](HtmlLinkClickedEventArgs&) { ++clicked; });
  Show("<a href='x://y'>abcd</a> ef");
  using Cursor = PageControl::Cursor;
  const std::pair<core::Vector2, Cursor> cursors[] = {
      {{5, 5}, Cursor::Hand}, {{55, 5}, Cursor::Text}, {{90, 5}, Cursor::Default}};
  for (const auto& [place, cursor] : cursors) {
    page.HandleMouseMove(control, place);
    EXPECT_EQ(control.cursor, cursor);
  }
  Press({5, 5});
  Release({5, 5});
  EXPECT_EQ(clicked, 1);
  Drag({5, 5}, {35, 5});
  EXPECT_EQ(clicked, 1) << "the player has selected something";
  core::Frame::Step(1);
  Press({5, 5});
  core::Frame::Step(2);
  Release({5, 5});
  EXPECT_EQ(clicked, 1) << "the player has thought better of it";
  const core::Connection failing =
      page.LinkClicked.Add([](HtmlLinkClickedEventArgs&) { throw std::runtime_error("lost"); });
  core::Frame::Step(1);
  Press({5, 5});
  EXPECT_THROW(Release({5, 5}), HtmlLinkClickedException) << "that is for who shows the page";
}

TEST(HtmlWriter, WritesPagesWithTheirStyles) {
  HtmlDocument page({100, 100});
  page.SetHtml("<html><style>p{color:#ff0000}</style><p style='margin:0' class=a>1 &lt; 2</p></html>");
  EXPECT_EQ(page.GetHtml(HtmlGenerationStyle::None),
            "<html><style>p{color:#ff0000}</style><p style=\"margin:0\" class=\"a\">1 &lt; 2</p></html>");
  EXPECT_NE(page.GetHtml(HtmlGenerationStyle::Inline).find("color: #ff0000;"), std::string::npos);
  EXPECT_EQ(page.GetHtml(HtmlGenerationStyle::Inline).find("display"), std::string::npos) << "the usual";
  EXPECT_NE(page.GetHtml(HtmlGenerationStyle::InHeader).find("\np { "), std::string::npos);
}

}  // namespace
}  // namespace platform
