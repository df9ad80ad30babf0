/*
 * Builds a strip at the bottom of its parent that names one prize and the level it belongs to, and
 * slides it in and out. The root object is only switched on and off, while the cell inside it
 * moves. SlideIn therefore activates the root before its tween starts, and SlideOut deactivates it
 * once its tween has ended.
 */
#include "ui/screens/season/best_next_prize.h"

#include "engine/core/tween.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

// The strip's top edge lies 200 above the parent's bottom edge, so an offset of -240 puts it 40
// below that edge.
constexpr float kHidden = -240, kInOutAnimDuration = 0.5f;

BattlePassBestNextPrize& BattlePassBestNextPrize::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("BattlePassBestNextPrize", &parent.transform);
  rect.SetAnchors({0, 0}, {1, 0});
  rect.SetOffsets({40, 30}, {-40, 200});
  auto& view = rect.GetObject().Add<BattlePassBestNextPrize>();
  Image& cell = theme::CreatePanel(rect, {}, theme::ButtonSurface(theme::Tone::Violet, 40));
  cell.surface.Gloss(0).Border(8, theme::Tone::Gold.dark);
  cell.GetRect().Fill();
  cell.GetObject().Add<AnimatedButton>().Clicked.Add<&BattlePassBestNextPrize::NextBestPrizeClicked>(&view);
  view._cell = &cell;
  view._cellHolder = &cell.GetRect();
  Image& picture = theme::Pin(theme::CreateIcon(cell, ""), {0, 0.5f}, {110, 0}, {140, 140});
  view._prizeImage.emplace(picture, assets::CircularLoaderView::Create(picture.GetTransform(), 80));
  CreateLocalizedText(cell, "next_best_prize_title", theme::Plain(theme::Rgb(0xE0D0FF), 34).At(Align::Left))
      .GetRect()
      .Fill(210, 88, 120, 26);
  view._prizeLabel = &theme::CreateText(cell, "", theme::Caption(theme::Tone::Violet, 48).At(Align::Left));
  view._prizeLabel->GetRect().Fill(210, 24, 120, 78);
  theme::Pin(theme::CreateIcon(cell, "down"), {1, 0.5f}, {-70, 0}, {70, 70});
  rect.GetObject().SetActive(false);
  return view;
}

void BattlePassBestNextPrize::Customize(const SeasonAssets& look) {
  _cell->surface.fill = {look.MainCustomization.TabActiveGradient.Evaluate(1), look.Line()};
  _prizeLabel->look.outlineColor = _prizeLabel->look.shadowColor = look.Line();
}

void BattlePassBestNextPrize::Setup(const TrackPrizeData& prize, int32_t level) {
  _prizeImage->SetSprite(prize.Sprite);
  Localizer::ApplyLocalization(_prizeLabel.Get(), "next_best_prize_description",
                               {level, prize.Title.value_or(LocalizedString())});
}

// Stops a slide that is still running and starts from the cell's present offset, so a change of
// direction causes no jump.
void BattlePassBestNextPrize::Slide(float to, std::function<void()> onComplete) {
  core::Tween::KillAll(*this);
  core::TweenTo<float>(
      *this, [this] { return _cellHolder->Offset().y; },
      [this](float y) {
        _cellHolder->SetOffset({0, y});
      },
      to, kInOutAnimDuration)
      .OnEnd(std::move(onComplete));
}

void BattlePassBestNextPrize::SlideIn() {
  // A strip that is still sliding out is active and turns back from where it is. Only a hidden one
  // starts from below.
  if (!GetObject().IsActive()) _cellHolder->SetOffset({0, kHidden});
  GetObject().SetActive(true);
  Slide(0, nullptr);
}

void BattlePassBestNextPrize::SlideOut(std::function<void()> onComplete) {
  // The callback is called without a test, and an empty std::function throws, so callers have to
  // pass a real function here.
  Slide(kHidden, [this, then = std::move(onComplete)] {
    GetObject().SetActive(false);
    then();
  });
}

}  // namespace ui
