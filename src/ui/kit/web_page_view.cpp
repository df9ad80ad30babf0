#include "ui/kit/web_page_view.h"

#include "engine/core/frame.h"
#include "engine/core/routine.h"
#include "engine/core/time.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/scroll_view.h"
#include "ui/kit/web_page.h"
#include "ui/theme/widgets.h"

namespace ui {

static core::Routine Fade(core::Ref<Group> group, float to, float duration) {
  const float from = group->alpha;
  for (float passed = core::Time::UnscaledDelta(); group && passed < duration;
       passed += core::Time::UnscaledDelta()) {
    group->alpha = core::Lerp(from, to, passed / duration);
    co_await core::NextFrame();
  }
  if (!group) co_return;
  group->alpha = to;
  group->GetObject().SetActive(to > 0);
}

WebPageView::WebPageView(Settings settings) : PageFetcher(std::move(settings)) {
  if (!this->settings.host) return;
  Image& panel = theme::CreatePanel(this->settings.host->GetTransform(), {}, theme::Panel);
  panel.GetRect().Fill();
  _panel = &panel.GetObject();
  _panel->name = "WebPage";
  _panel->Add<Group>().alpha = 0;
  _panel->SetActive(false);
  const theme::ScrollColumn column = theme::CreateScrollColumn(panel);
  theme::RectOf(column.view).Fill(theme::Margin, theme::Margin, theme::Margin, theme::Margin);
  column.view.elastic = this->settings.bounces;
  _content = &column.content;
  _keys.EscapeKeyUp = [this] { OnBackKey(); };
  _keysStep = core::Frame::Add(core::Phase::Update, "web page's keys", [this] {
    if (IsShown) _keys.Update();
  });
}

WebPageView::~WebPageView() {
  if (_fading) _fading->Stop();
  if (_panel) _panel->Destroy();
}

// Leads back to the last page, and from the first one out. Where it isn't wanted for that, the game is told.
void WebPageView::OnBackKey() {
  constexpr int32_t kBackKeyCode = 4;  // as phones number it
  if (!settings.backButton)
    KeyCodeReceived(kBackKeyCode);
  else if (CanGoBack())
    GoBack();
  else
    ShouldClose();
}

void WebPageView::ShowPage(const std::string& html) {
  if (!_content) return;
  _links.clear();
  for (core::Transform& old : _content->Children()) {
    old.GetObject().SetActive(false);
    old.GetObject().Destroy();
  }
  for (const PagePart& part : ReadWebPage(html)) {
    if (part.kind == PagePart::Kind::Link) {
      Button& link = theme::CreateButton(*_content, part.text);
      link.GetObject().name = part.text;
      _links.push_back(link.Clicked.Add([this, address = part.address] { Follow(address); }));
      continue;
    }
    const theme::Lettering lettering =
        part.kind == PagePart::Kind::Heading ? theme::Strong(theme::Ink, 56) : theme::Plain(theme::Ink, 40);
    Text& text = theme::CreateText(*_content, "", theme::Lettering(lettering).At(Align::Left).Wrapped());
    text.SetTags(false);
    text.SetText(part.text);
  }
}

void WebPageView::FadeTo(float alpha, bool fade, float duration) {
  if (!_panel) return;
  if (_fading) _fading->Stop();
  _panel->SetActive(true);
  _fading = core::Start(Fade(_panel->Get<Group>(), alpha, fade ? duration : 0));
}

void WebPageView::Show(bool fade, float duration) {
  PageFetcher::Show(fade, duration);
  FadeTo(1, fade, duration);
}

void WebPageView::Hide(bool fade, float duration) {
  PageFetcher::Hide(fade, duration);
  FadeTo(0, fade, duration);
}

}  // namespace ui
