/*
 * Arranges the pass in three layers from the top: a row with the points and the purchase button, a
 * strip with the progress bar, and the reward track in the space left. The panel decides nothing
 * about the pass itself. Its owner sets the score, the sale and the look, and listens to the
 * events of the panel, the bar and the track.
 */
#include "ui/screens/freekick/pass_panel.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/freekick/pass_track.h"
#include "ui/screens/season/battle_pass_progress_bar.h"

namespace ui {

FreeKickPassPanelView& FreeKickPassPanelView::Create(core::Transform& parent) {
  constexpr float strip = 128, head = 96;
  RectTransform& rect = RectTransform::Create("FreeKickPassPanelView", &parent);
  rect.Fill();
  auto& view = rect.GetObject().Add<FreeKickPassPanelView>();

  view._progressLabel = &theme::CreateText(rect, "", theme::Strong(core::Color::White, 44).At(Align::Left));
  RectTransform& words = view._progressLabel->GetRect();
  words.SetAnchors({0, 1}, {0, 1});
  // The row is 96 high and the strip 128, so the strip runs from 96 to 224 below the top and the
  // track's ground starts at 224.
  words.SetOffsets({theme::Margin, -head}, {theme::Margin + 560, -8});
  view._buyPassButton =
      &theme::Pin(CreateTextButton(rect, "BuyPass", "free_kick_pass_buy", theme::ButtonStyle::Orange), {1, 1},
                  {-theme::Margin - 160, -44}, {320, 84});
  theme::CaptionOf(*view._buyPassButton).SetSize(42);
  // The click is passed on as the panel's own event, so the owner need not know the button.
  view._buyPassButton->Clicked.Add<&FreeKickPassPanelView::BuyPassClicked>(&view);

  view._strip = &theme::CreatePanel(rect, {}, Surface());
  view._strip->GetRect().SetAnchors({0, 1}, {1, 1});
  view._strip->GetRect().SetOffsets({0, -head - strip}, {0, -head});
  view._progressBar =
      &BattlePassProgressBarView::Create(*view._strip, BattlePassProgressBarView::Layout::Pass);

  view._ground = &theme::CreatePanel(rect, {}, Surface());
  view._ground->GetRect().Fill(0, 0, 0, head + strip);
  view._rewardTrack = &RewardTrackTabItemView::Create();
  view._rewardTrack->GetTransform().SetParent(&view._ground->GetTransform(), false);
  view._rewardTrack->SetNextBestPrizeVisible(false);
  view._rewardTrack->SetPremiumTitle("free_kick_pass_lane");
  // Comes last because it colours the button, the strip, the ground and the bar, which must all
  // exist by then.
  view.ApplyAssets({});
  return view;
}

void FreeKickPassPanelView::ApplyAssets(const SeasonAssets& look) {
  // With a picture the button's own surface is made clear, or it would show behind the sprite.
  // Without one the button keeps the surface it has, and the text colour is set in both cases.
  if (!look.BuyButtonBackground.empty()) {
    Image& button = *_buyPassButton->GetObject().Get<Image>();
    button.surface = Surface(core::Color::Clear);
    button.sprite = Sprites::Find(look.BuyButtonBackground);
  }
  theme::CaptionOf(*_buyPassButton).color = look.BuyButtonTextColor;
  const core::Gradient& tabs = look.MainCustomization.TabActiveGradient;
  // The strip uses the part of the tab gradient from kTabShare to its end.
  _strip->surface = Surface({tabs.Evaluate(SeasonAssets::kTabShare), tabs.Evaluate(1)});
  _ground->surface = Surface(look.MainCustomization.UnlockedBackgroundColor);
  _progressBar->SetLine(look.Line());
}

void FreeKickPassPanelView::SetProgress(int32_t score, int32_t finalScore) {
  Localizer::ApplyLocalization(_progressLabel.Get(), "free_kick_pass_points",
                               {core::FormatPositional("{0} / {1}", {score, finalScore})});
}

void FreeKickPassPanelView::SetOnSale(bool isOnSale) { _buyPassButton->GetObject().SetActive(isOnSale); }

}  // namespace ui
