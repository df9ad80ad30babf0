/*
 * Builds the bar of a match against barrels in code and keeps it up to date. `Create` lays out the
 * plates, texts, stamina bar and string sign, and stores references to the parts that change
 * later. The setters of the view write to these parts directly. The controller sits in front of
 * the clock and the points: it remembers the values shown last and passes on only changes, and
 * only while its view exists.
 */
#include "ui/screens/popabarrel/hud.h"

#include "assets/factories/item_assets.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "presentation/hud/scores/equipment_view.h"
#include "presentation/hud/scores/stamina_bar.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using presentation::GameplayStaminaBarView;

PopABarrelGameplayHUDView& PopABarrelGameplayHUDView::Create(core::Transform& parent) {
  // Offsets are measured from the top corners, with negative y pointing down. `middle` is 92 + 98
  // / 2 = 141, the centre line of the plates, so the points at `14 - middle` lie above it at -127
  // and their unit below it at -171.
  constexpr float shade = 380, plateTop = 92, plateHeight = 98, middle = plateTop + plateHeight / 2;
  constexpr core::Vector2 left{0, 1}, right{1, 1};
  RectTransform& rect = RectTransform::Create("PopABarrelGameplayHUDView", &parent);
  rect.Fill();
  auto& view = rect.GetObject().Add<PopABarrelGameplayHUDView>();
  // Panels don't take touches, so that the bar doesn't swallow input meant for the match below it.
  const auto panel = [&rect](const Surface& surface, core::Vector2 corner, core::Vector2 at,
                             core::Vector2 size) -> Image& {
    Image& image = theme::Pin(theme::CreatePanel(rect, {}, surface), corner, at, size);
    image.takesTouches = false;
    return image;
  };
  // Pinned with a width of 0, which suits the anchors set next: they span the parent from left to
  // right, so the shade follows the width of any screen. The pivot at the top keeps its 380 units
  // hanging from the upper edge.
  RectTransform& ground = panel(theme::HudShade, {0.5f, 1}, {}, {0, shade}).GetRect();
  ground.SetAnchors({0, 1}, {1, 1});
  ground.SetPivot({0.5f, 1});

  // The same plate as in any match, with points in place of the score.
  panel(theme::HudPlate(false), left, {272, -middle}, {544, plateHeight});
  panel(theme::HudScorePlate(false), left, {482, -middle}, {124, plateHeight});
  view._nameText =
      &theme::Pin(theme::CreateText(rect, "", theme::Caption(theme::Tone::Player, 40).At(Align::Left)), left,
                  {214, -middle}, {340, 60});
  // A player's name is free text, so markup in it must be shown as typed and not interpreted.
  view._nameText->SetTags(false);
  view._scoreText =
      &theme::Pin(theme::CreateText(rect, "0", theme::Number(64)), left, {482, 14 - middle}, {112, 66});
  view._scoreText->GetObject().name = "score";
  theme::Pin(CreateLocalizedText(rect, "experience_points_unit", theme::Strong(theme::PaleGold, 28)), left,
             {482, -30 - middle}, {112, 34});
  view._stamina = &theme::Pin(GameplayStaminaBarView::Create(rect, false), left, {250, -218},
                              {GameplayStaminaBarView::Width, GameplayStaminaBarView::Height});
  RectTransform& signs = RectTransform::Create("signs", &rect);
  signs.SetAnchors(left, left);
  // With the pivot at the left edge, x = 40 is where the row starts.
  signs.SetPivot({0, 0.5f});
  signs.SetSize({480, 64});
  signs.SetOffset({40, -269});
  signs.GetObject().Add<Row>(StackStyle{.spacing = 14, .align = 0});
  view._string = &presentation::GameplayEquipmentView::Create(rect, signs, false);

  Image& time = panel(theme::HudPlate(true), right, {-160, -middle}, {320, plateHeight});
  theme::Pin(theme::CreateIcon(time, "clock"), {0, 0.5f}, {86, 0}, {72, 72});
  view._timeText =
      &theme::Pin(theme::CreateText(time, "", theme::Number(64)), {0, 0.5f}, {212, 0}, {170, 84});
  view._timeText->GetObject().name = "time";
  return view;
}

void PopABarrelGameplayHUDView::SetupName(const std::string& playerName) { _nameText->SetText(playerName); }

void PopABarrelGameplayHUDView::SetupString(const assets::StringsItemAsset& string) {
  // The string is added first, so that the animation has something to bring in.
  _string->Add(presentation::EquipmentLook::OfString(string));
  _string->PlayEnterAnimation();
}

void PopABarrelGameplayHUDView::SetupTime(int32_t minutes, int32_t seconds) {
  // Both numbers are padded to two digits: 1 and 5 become "01:05".
  _timeText->SetText(core::FormatPositional("{0:00}:{1:00}", {minutes, seconds}));
}

void PopABarrelGameplayHUDView::HideStringName() { _string->HideNames(); }

void PopABarrelGameplayHUDView::UpdateScoreXp(int32_t xp) { _scoreText->SetText(std::to_string(xp)); }

void PopABarrelGameplayHUDView::SetupHome(float maxStamina, float buffMultiplier, float rallyStamina) {
  _stamina->Setup(maxStamina, buffMultiplier, rallyStamina);
}
void PopABarrelGameplayHUDView::SetHomeStamina(float homeStamina, float energyDrinkStamina) {
  _stamina->SetStamina(homeStamina, energyDrinkStamina);
  _stamina->SetRegularEffect();
}
void PopABarrelGameplayHUDView::SetupHomeFreeze(bool shouldPlay, bool isActive) {
  _stamina->SetFreezeEffect(shouldPlay, isActive);
}

PopABarrelGameplayHUDViewController::PopABarrelGameplayHUDViewController(core::Transform& screen)
    : ViewControllerImplementation(PopABarrelGameplayHUDView::Create(screen), screen) {}

// Called in every step of the match, which may outlive its screen for a moment.
void PopABarrelGameplayHUDViewController::SetupTime(float seconds) {
  const int32_t whole = std::max(core::TruncToInt32(std::floor(seconds)), 0);
  // Stored even if the view is gone. The initial -1 differs from any clamped value, so the first
  // call gets through and shows the time.
  const int32_t before = std::exchange(_shownSeconds, whole);
  if (before == whole || !View()) return;
  TView().SetupTime(whole / 60, whole % 60);
  // True once the clock has gone down by a whole second, but not on the first call, where `before`
  // is -1. It is true again at each later second, so hiding the names must bear being repeated.
  if (before > whole) TView().HideStringName();
}
void PopABarrelGameplayHUDViewController::UpdateScoreXp(int32_t xp) {
  // The exchange comes first in the condition, so the value is remembered with or without a view.
  // Starting from -1, even 0 points are written once.
  if (std::exchange(_shownXp, xp) != xp && View()) TView().UpdateScoreXp(xp);
}

}  // namespace ui
