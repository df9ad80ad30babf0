/*
 * Gathers the look of a string or an energy drink, then shows it twice: as an icon in the row of
 * signs and as a line with its name and gains. Lines are added first, then slide in together, and
 * later fade out while the icons stay. Lines added after PlayEnterAnimation don't slide. The
 * right-hand player's lines mirror the left's in corner, order, gradient and direction.
 */
#include "presentation/hud/scores/equipment_view.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "match/model/player_booster.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "presentation/hud/skills/skill_icon.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;
using core::Vector2;

namespace {

constexpr float kLineHeight = 58, kTop = 306;
constexpr float kSlideLength = 300, kSlideSeconds = 3, kSlideDelay = 0.2f, kLeaveSeconds = 0.35f;

}  // namespace

EquipmentLook EquipmentLook::OfString(const assets::StringsItemAsset& string) {
  return {string.ItemIconSpriteAssetName, ui::Localizer::Localize(string.ItemNameKey), string.Color0,
          string.Color1};
}

EquipmentLook EquipmentLook::OfEnergyDrink(std::span<const match::PlayerBooster> boosters,
                                           const match::IMetagameBoostersConfig& configs,
                                           const assets::ItemAssetsFactory& assets) {
  // Amount 0 marks the empty look, unlike the struct's default of 1, so callers can tell that
  // there is no drink.
  EquipmentLook look{.Amount = 0};
  for (const match::PlayerBooster& booster : boosters) {
    // With 3 at first and 1 consumed, 2 are left. Used-up boosters and those without an energy
    // drink's config are skipped; a later match overwrites an earlier one.
    const int32_t amount = booster.InitialAmount - booster.ConsumedAmount;
    if (amount <= 0 || !configs.GetEnergyDrinkConfig(booster.BoosterId)) continue;
    const assets::SpritePromise picture = assets.GetBoosterSprite(booster.BoosterId, /*smallCard=*/false);
    const auto [light, dark] = assets.GetBoosterColors(booster.BoosterId);
    // Without a picture the icon's name stays empty, but the drink still counts.
    look = {picture ? picture->AssetName : "", assets.GetItemName(booster.BoosterId), light, dark, amount};
  }
  return look;
}

GameplayEquipmentView& GameplayEquipmentView::Create(core::Transform& band, core::Transform& signs,
                                                     bool fromRight) {
  ui::RectTransform& rect = ui::RectTransform::Create("equipment", &band);
  const Vector2 corner{fromRight ? 1.f : 0, 1};
  rect.SetAnchors(corner, corner);
  rect.SetPivot(corner);
  rect.SetOffset({fromRight ? -40.f : 40, -kTop});
  auto& view = rect.GetObject().Add<GameplayEquipmentView>();
  view._signs = &signs;
  view._fromRight = fromRight;
  return view;
}

void GameplayEquipmentView::Add(const EquipmentLook& look, std::span<const Gain> gains) {
  SkillIcon::Create(*_signs, look.Icon, look.Icon);

  ui::RectTransform& line = ui::RectTransform::Create(look.Icon, &GetTransform());
  const Vector2 corner{_fromRight ? 1.f : 0, 1};
  line.SetAnchors(corner, corner);
  line.SetPivot(corner);
  line.SetSize({480, kLineHeight - 8});
  // Counts the lines before this one is stored: the first lies at 0, the third at -116. Each is 50
  // high, which leaves a gap of 8.
  line.SetOffset({0, -kLineHeight * float(_lines.size())});
  line.GetObject().Add<ui::Group>().takesTouches = false;
  line.GetObject().Add<ui::Row>(
      ui::StackStyle{.spacing = 10, .align = _fromRight ? 1.f : 0, .reversed = _fromRight});
  _lines.push_back(&line);

  const auto label = [&line](std::string_view icon, std::string_view text,
                             const ui::Surface& surface) -> ui::Text& {
    ui::Text& caption = theme::CaptionOf(theme::CreateLabel(line, icon, text, surface));
    caption.SetSize(32);
    return caption;
  };
  ui::Text& name = label(look.Icon, look.Name.Text,
                         ui::Surface({look.Dark, look.Light, _fromRight ? -90.f : 90.f}, 14)
                             .Border(3, theme::Shade.WithAlpha(0.6f)));
  name.look.outline = 5;  // racket strings may be nearly as white as the letters
  name.look.outlineColor = theme::Shade;
  for (const auto& [icon, value] : gains) label(icon, "+" + std::to_string(value), theme::HudChip);
}

void GameplayEquipmentView::PlayEnterAnimation() {
  // Lines start 300 further out, towards their own side of the screen.
  const float way = _fromRight ? kSlideLength : -kSlideLength;
  for (const auto& line : _lines) {
    const Vector2 place = line->Offset();
    const auto moveTo = [line = line.Get(), place, way](float share) {
      line->SetOffset({place.x + way * (1 - share), place.y});
      // Opaque from a third of the way, which the easing reaches after about 0.55 of the 3
      // seconds.
      line->GetObject().Get<ui::Group>()->alpha = core::Clamp01(3 * share);
    };
    // Applied at once, because the tween waits 0.2 s and the lines would otherwise show at their
    // final place until then.
    moveTo(0);
    core::Tween::Run(*line, kSlideSeconds, moveTo).Delayed(kSlideDelay).Eased(core::Ease::OutQuad);
  }
}

void GameplayEquipmentView::HideNames() {
  if (std::exchange(_hidden, true)) return;
  for (const auto& line : _lines) {
    // The slide also writes alpha in each step, so if still running it would work against the
    // fade.
    core::Tween::KillAll(*line);
    core::TweenTo(*line, line->GetObject().Get<ui::Group>()->alpha, 0, kLeaveSeconds)
        .OnEnd([line = line.Get()] { line->GetObject().SetActive(false); });
  }
}

}  // namespace presentation
