/*
 * Builds popups that explain something on a stack of sheets, of which one is active at a time.
 * Create makes all sheets and buttons up front, and SelectPage is the single place that switches
 * between them and updates the bullets, buttons and video. PlayVideos is an optional step after
 * Create: it adds one player for all pages, which starts when the popup is enabled and is
 * restarted by each later page change. The functions at the end fill in the pages of two
 * particular guides.
 */
#include "ui/screens/common/guide_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/ui/layout.h"
#include "foundation/client/quality_wrapper.h"
#include "ui/kit/bullet_group_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/text_icon_button.h"
#include "ui/screens/common/scene_picture.h"
#include "ui/screens/common/video_player_view.h"
#include "ui/theme/widgets.h"

namespace ui {

// Needs at least one page, because the final SelectPage(0) accesses the first sheet and throws if
// there is none.
GuidePopupView& GuidePopupView::Create(std::string name, std::string_view titleKey,
                                       std::span<const Page> pages) {
  auto& view = PopupView::Create<GuidePopupView>(std::move(name), titleKey);
  Image& frame = theme::CreatePanel(view.Panel(), {873, 800}, theme::CardSurface(theme::Tone::Common));
  frame.GetRect().SetHints({.least = {873, 800}});
  for (const Page& page : pages) {
    RectTransform& sheet = RectTransform::Create("Page", &frame.GetTransform());
    sheet.Fill();
    // A scene fills a stage across the whole width at the top of the sheet. Other pictures are
    // icons of 300 units on a larger glow, and the glow stays even if the page names no picture.
    if (IsScene(page.Picture)) {
      const core::Vector2 size{873, 528};
      RectTransform& top = RectTransform::Create("Scene", &sheet);
      top.SetAnchors({0, 1}, {1, 1});
      top.SetOffsets({0, -size.y}, {});
      Image& stage = theme::CreateStage(top, size, theme::CardSurface(theme::Tone::Common));
      theme::CreateIcon(stage, page.Picture).GetRect().Fill();
    } else {
      theme::Pin(theme::CreateIcon(sheet, "glow"), {0.5f, 0.66f}, {}, {560, 560});
      if (!page.Picture.empty())
        theme::Pin(theme::CreateIcon(sheet, page.Picture), {0.5f, 0.66f}, {}, {300, 300});
    }
    Text& text = theme::CreateText(sheet, "", theme::Caption(theme::Tone::Common, 44).Wrapped());
    text.GetRect().SetAnchors({0, 0}, {1, 0.34f});
    text.GetRect().SetOffsets({50, 84}, {-50, 20});
    // Without a key the text stays empty, but the widget exists, so that SetText can fill it
    // later.
    if (!page.TextKey.empty()) Localizer::ApplyLocalization(&text, page.TextKey);
    // Sheets start hidden, and SelectPage shows the first one once the bullets and buttons it also
    // changes exist.
    sheet.GetObject().SetActive(false);
    view._pages.push_back({&sheet.GetObject(), &text});
  }
  view._bulletGroupView =
      &theme::Pin(BulletGroupView::Create(frame.GetTransform()), {0.5f, 0}, {0, 48}, {400, 40});
  view._bulletGroupView->SetPagesNumber(int(pages.size()));

  RectTransform& buttons = RectTransform::Create("Buttons", &view.Panel());
  buttons.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  view._backButton = &theme::CreateIconButton<TextIconButton>(buttons, "back");
  view._nextButton = &CreateTextButton(buttons, "Next", "guide_next");
  view._finishButton = &CreateTextButton(buttons, "Finish", "button_got_it", theme::ButtonStyle::Green);
  theme::RectOf(*view._backButton).SetSize({theme::ButtonHeight, theme::ButtonHeight});
  view._backButton->GetObject().name = "Previous";
  view._backButton->Clicked.Add<&GuidePopupView::OnPrevious>(&view);
  view._nextButton->Clicked.Add<&GuidePopupView::OnNext>(&view);
  view._finishButton->Clicked.Add<&GuidePopupView::CloseClicked>(&view);
  view.SelectPage(0);
  return view;
}

// Pages count from 0. A number outside the range throws, and so does a negative one, because it
// becomes a huge size_t.
void GuidePopupView::SetText(int page, const LocalizedString& text) {
  Localizer::ApplyLocalization(_pages.at(size_t(page)).Text.Get(), text);
}

void GuidePopupView::PlayVideos(std::string folder) {
  // If video is switched off, `_video` stays null. SelectPage and OnEnable test for that, and the
  // pages keep their pictures.
  if (!foundation::QualityWrapper::EnableVideo()) return;
  _videoFolder = std::move(folder);
  // The player is a sibling of the sheets, not a child of one, so it stays active when the page
  // changes.
  RectTransform& place = RectTransform::Create("Video", _pages.front().Sheet->GetTransform().Parent());
  place.SetAnchors({0, 0.35f}, {1, 1});
  place.SetOffsets({14, 0}, {-14, -14});
  _video = &RemoteVideoView::Create(place, /*hasLoadingCircle=*/false);
  _video->GetObject().Get<Image>()->surface = Surface(theme::Ink, 24);  // the background beside narrow videos
  _video->Failed.Add<&GuidePopupView::OnVideoFailed>(this);
}

// Starts the video only once the popup shows. A video that is on the device already would otherwise be ready
// earlier, and stop when the popup appears.
void GuidePopupView::OnEnable() {
  if (_video) PlayVideo();
}

void GuidePopupView::PlayVideo() {
  // A failure on an earlier page may have hidden the player, so it is shown again before each
  // attempt.
  _video->GetObject().SetActive(true);
  // Files count from 1 and pages from 0: page 0 plays "1.mp4".
  _video->Play(
      {.FilePath = _videoFolder, .FileName = std::to_string(_selectedPage + 1) + ".mp4", .Cacheable = true});
}

// Hiding the player uncovers the picture of the page. The next page change tries again with its
// own file.
void GuidePopupView::OnVideoFailed() { _video->GetObject().SetActive(false); }

// Clamps the page, so OnNext and OnPrevious need no checks of their own. With three pages, 5
// becomes 2, where the finish button replaces the next button, and -1 becomes 0, where the back
// button is disabled.
void GuidePopupView::SelectPage(int page) {
  const int last = int(_pages.size()) - 1;
  // The old sheet is hidden before the index changes. If the page stays the same, its sheet is
  // just switched off and on again.
  _pages.at(size_t(_selectedPage)).Sheet->SetActive(false);
  _selectedPage = std::clamp(page, 0, last);
  _pages[size_t(_selectedPage)].Sheet->SetActive(true);
  _bulletGroupView->SetSelected(_selectedPage);
  _backButton->SetInteractable(_selectedPage > 0);
  _nextButton->GetObject().SetActive(_selectedPage < last);
  _finishButton->GetObject().SetActive(_selectedPage == last);
  // Null during Create, so selecting the first page there starts no video.
  if (_video) PlayVideo();
}

std::shared_ptr<GuidePopupViewController> CreateSwitchAccountStepsPopupViewController(
    const std::shared_ptr<analytics::RudaraAnalytics>& analytics) {
  static constexpr GuidePopupView::Page pages[] = {{"lesson_account_1", "switch_account_step_1"},
                                                   {"lesson_account_2", "switch_account_step_2"},
                                                   {"lesson_account_3", "switch_account_step_3"}};
  // Reported when the popup is created, not when it is presented. `analytics` must not be null.
  analytics->PriorityPopUpShown("switch_account_steps", "None", false);
  return core::Make<GuidePopupViewController>(
      GuidePopupView::Create("SwitchAccountStepsPopupView", "switch_account_title", pages));
}

std::shared_ptr<GuidePopupViewController> CreateSignatureMoveInfoPopupViewController() {
  static constexpr GuidePopupView::Page pages[] = {{"lesson_moves_1", "signature_moves_step_1"},
                                                   {"lesson_moves_2", "signature_moves_step_2"},
                                                   {"lesson_moves_3", "signature_moves_step_3"}};
  GuidePopupView& view = GuidePopupView::Create("SignatureMoveInfoPopupView", "signature_moves_title", pages);
  // This only prepares the player. The first video waits for OnEnable.
  view.PlayVideos("moves");
  return core::Make<GuidePopupViewController>(view);
}

}  // namespace ui
