/*
 * Shows pages in one of two ways: HTML drawn in a scrolling panel under the host, or a file in a
 * native popup. While a popup exists, Show, Hide and scripts go to it instead of the panel, until
 * ShowPage or the destructor closes it. Links and the addresses of pictures and stylesheets pass
 * through the inherited Follow and Complete. `_html` keeps the page as it arrived, so that a later
 * script can fill in its texts.
 */
#include "ui/kit/web_page_view.h"

#include "engine/core/frame.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/core/time.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/scroll_view.h"
#include "platform/pages/native_view_controller.h"
#include "ui/kit/page_area.h"
#include "ui/kit/page_looks.h"
#include "ui/theme/widgets.h"

namespace ui {

static core::Routine Fade(core::Ref<Group> group, float to, float duration) {
  const float from = group->alpha;
  // Counts unscaled time. The group is checked again after each frame because it may be destroyed
  // meanwhile. With a duration of 0 the loop is skipped and the final alpha is set at once.
  for (float passed = core::Time::UnscaledDelta(); group && passed < duration;
       passed += core::Time::UnscaledDelta()) {
    group->alpha = core::Lerp(from, to, passed / duration);
    co_await core::NextFrame();
  }
  if (!group) co_return;
  group->alpha = to;
  // A panel faded out to 0 is also switched off.
  group->GetObject().SetActive(to > 0);
}

WebPageView::WebPageView(Settings settings) : PageFetcher(std::move(settings)) {
  // The parameter has been moved from, hence `this->settings`. Without a host there is no panel
  // and no page, which FadeTo and Draw check for.
  if (!this->settings.host) return;
  RectTransform& panel = RectTransform::Create("WebPage", &this->settings.host->GetTransform());
  panel.Fill();
  _panel = &panel.GetObject();
  if (this->settings.background.a > 0) _panel->Add<Image>().surface = Surface(this->settings.background);
  _panel->Add<Group>().alpha = 0;
  _panel->SetActive(false);
  const theme::ScrollColumn column = theme::CreateScrollColumn(panel);
  theme::RectOf(column.view).Fill(theme::Margin, 0, theme::Margin, 0);
  column.view.elastic = this->settings.bounces;
  _page = &RectTransform::Create("Page", &column.content).GetObject().Add<PageArea>();
  _page->LinkClicked.Add<&WebPageView::OnLinkClicked>(this);
  _page->ImageLoad.Add<&WebPageView::OnImageLoad>(this);
  _page->StylesheetLoad.Add<&WebPageView::OnStylesheetLoad>(this);
  _keys.EscapeKeyUp = [this] { OnBackKey(); };
  // Keys count only while the view is shown and its settings ask for them.
  _keysStep = core::Frame::Add(core::Phase::Update, "web page's keys", [this] {
    if (IsShown && this->settings.hearsBackKey) _keys.Update();
  });
}

WebPageView::~WebPageView() {
  if (_fading) _fading->Stop();
  if (_panel) _panel->Destroy();
  ClosePopup();
}

void WebPageView::ClosePopup() {
  // The member is cleared before Dispose, so code that runs during it finds no popup.
  if (const auto popup = std::exchange(_popup, nullptr)) popup->Dispose();
}

void WebPageView::ShowFile(const std::filesystem::path& file) {
  ClosePopup();
  _popup = core::Make<platform::NativeViewController>(GamePageLooks());
  // The listeners are added before Load, so that they also hear events raised during it.
  _popup->OnPageLoaded.Add<&WebPageView::OnPopupLoaded>(this);
  _popup->OnPageFailedToLoad.Add<&WebPageView::OnPopupFailed>(this);
  _popup->OnMessageReceived.Add<&WebPageView::OnPopupClicked>(this);
  _popup->OnExternalCloseCalled.Add<&WebPageView::OnBackKey>(this);
  _popup->Load(file);
}

void WebPageView::OnPopupLoaded() {
  if (_popup->IsInitialized())
    PageFinished(200, Url());
  else
    PageErrorReceived(0, "there is nothing on the page");
}

// The back key returns to the previous page; on the first page, it closes the view. Without
// `settings.backButton`, it only raises KeyCodeReceived.
void WebPageView::OnBackKey() {
  constexpr int32_t kBackKeyCode = 4;  // as phones number it
  if (!settings.backButton)
    KeyCodeReceived(kBackKeyCode);
  else if (CanGoBack())
    GoBack();
  else
    ShouldClose();
}

// Reads the texts from a script of the form "main({…});".
static json::Value TextsIn(std::string_view script) try {
  constexpr std::string_view call = "main(";
  // The last bracket is sought, since the texts may contain brackets themselves.
  const size_t end = script.rfind(')');
  if (!script.starts_with(call) || end == script.npos) return {};
  const json::Value parameters =
      json::Parse(script.substr(call.size(), end - call.size()), "the page's parameters");
  const json::Value& texts = parameters["langDict"];
  // `langDict` is a string that holds JSON again, hence the second parsing. From
  // `main({"langDict":"{\"a\":\"b\"}"});` comes an object in which "a" is "b".
  return texts.IsText() ? json::Parse(texts.Text(), "the page's texts") : json::Value();
} catch (const core::Format& error) {
  logging::Error(error, "A web page goes without its texts");
  return {};
}

// Replaces each {{key}} with its text. Keys without a text stay as they are.
static std::string WithTexts(std::string_view html, const json::Value& texts) {
  std::string page;
  for (size_t open; (open = html.find("{{")) != html.npos;) {
    const size_t close = html.find("}}", open);
    // An opening without an end is left alone, and the rest is appended below.
    if (close == html.npos) break;
    const json::Value& text = texts[html.substr(open + 2, close - open - 2)];
    page += html.substr(0, open);
    page += text.IsText() ? std::string_view(text.Text()) : html.substr(open, close + 2 - open);
    // Only the rest of the page is searched further, so braces within an inserted text are not
    // replaced.
    html.remove_prefix(close + 2);
  }
  return page.append(html);
}

void WebPageView::EvaluateJavaScript(const std::string& script,
                                     std::function<void(const std::string&)> onDone) {
  // For popups, only scripts that enable an offer's button do anything. "0" also means that no picture is
  // missing.
  if (_popup) {
    constexpr std::string_view button = "document.getElementById('trigger-offer-";
    const bool enables = script.starts_with(button) && script.ends_with(".disabled = false;");
    // For a script with 'trigger-offer-3', atoi starts at the 3 and stops at the quote, so offer 3
    // is enabled.
    if (enables) _popup->EnableOffer(std::atoi(script.c_str() + button.size()), 0);
    return onDone("0");
  }
  const json::Value texts = TextsIn(script);
  // Starts from `_html`, not from the page as last drawn, so the keys are still there when another
  // script brings different texts.
  if (texts.IsObject() && _html.find("{{") != _html.npos) Draw(WithTexts(_html, texts));
  onDone(texts.IsObject() ? "0" : "1");
}

void WebPageView::ShowPage(const std::string& html) {
  ClosePopup();
  Draw(_html = html);
}

void WebPageView::Draw(const std::string& html) {
  if (_page) _page->SetHtml(html);
}

void WebPageView::CleanCache() { PageArea::ForgetPictures(); }

void WebPageView::OnLinkClicked(platform::HtmlLinkClickedEventArgs& click) {
  if (click.Link.starts_with('#')) return;  // stays on the page
  click.Handled = true;
  Follow(click.Link);
}

// Pictures may have relative addresses.
void WebPageView::OnImageLoad(platform::HtmlImageLoadEventArgs& question) {
  // A "data:" address holds the picture itself, so there is nothing to complete.
  if (!question.Src.empty() && !question.Src.starts_with("data:"))
    question.Callback({.Path = Complete(question.Src)});
}

void WebPageView::OnStylesheetLoad(platform::HtmlStylesheetLoadEventArgs& question) {
  question.SetSrc = Complete(question.Src);
}

void WebPageView::FadeTo(float alpha, bool fade, float duration) {
  if (!_panel) return;
  // Two fades at once would both write the alpha. The new one starts from the current value, so
  // turning round midway causes no jump.
  if (_fading) _fading->Stop();
  // Needed when fading in, since the panel is inactive while hidden. After a fade to 0, Fade
  // switches it off again.
  _panel->SetActive(true);
  _fading = core::Start(Fade(_panel->Get<Group>(), alpha, fade ? duration : 0));
}

void WebPageView::Show(bool fade, float duration) {
  PageFetcher::Show(fade, duration);
  // The popup appears without the fade, whose values are not passed on.
  if (_popup) return _popup->Show();
  FadeTo(1, fade, duration);
}

void WebPageView::Hide(bool fade, float duration) {
  PageFetcher::Hide(fade, duration);
  if (_popup) return _popup->Hide();
  FadeTo(0, fade, duration);
}

}  // namespace ui
