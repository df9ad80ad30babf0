#include "ui/cards/dual_character_effect.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "engine/ui/enclosures.h"
#include "metagame/model/items/item_config_collection.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Color;

std::optional<DualCharacterForms> DualCharacterForms::Resolve(std::string_view characterId,
                                                              const metagame::ItemConfigCollection& items,
                                                              const assets::ItemAssetsFactory& assets,
                                                              const SpriteFor& spriteFor) {
  const std::string_view first = items.ResolvePrimary(characterId);
  const metagame::ItemConfig* second = items.GetSecondaryOf(first);
  if (!second || !assets.Items().Is<assets::CharacterItemAsset>(first) ||
      !assets.GetCharacterItemAsset(first)->IsDualCharacter)
    return {};
  DualCharacterForms forms{spriteFor(first), spriteFor(second->Id)};
  return forms.FormA && forms.FormB ? std::optional(std::move(forms)) : std::nullopt;
}

DualCharacterDrive::DualCharacterDrive() { Hold(); }

void DualCharacterDrive::Hold() {
  _isSweeping = false;
  _timer = 0;
  _duration = core::SharedRandom::Range(0.4f, 1.8f);
}

float DualCharacterDrive::Evaluate(float deltaTime) {
  _timer += deltaTime;
  if (!_isSweeping) {
    if (_timer < _duration) return _blend;
    _isSweeping = true;
    _timer = 0;
    _duration = core::SharedRandom::Range(0.7f, 1.5f);
    return _blend;
  }
  const float share = core::SmoothStep(0, 1, std::min(_timer / _duration, 1.f));
  _blend = _towardsSecond ? share : 1 - share;
  if (_timer >= _duration) {
    _towardsSecond = !_towardsSecond;
    Hold();
  }
  return _blend;
}

DualCharacterCardEffect& DualCharacterCardEffect::Of(Image& image) {
  if (auto* effect = image.GetObject().Get<DualCharacterCardEffect>()) return *effect;
  auto& effect = image.GetObject().Add<DualCharacterCardEffect>();
  effect._second = &theme::CreateIcon(image, "");
  effect._second->GetRect().Fill();
  // The light is seen on the picture alone.
  RectTransform& area = RectTransform::Create("sheen", &image.GetTransform());
  area.Fill();
  area.GetObject().Add<RectMask>().softness = {20, 20};
  effect._sheen = &theme::CreatePanel(
      area, {},
      Surface(
          Fill({{0, Color::White.WithAlpha(0)}, {0.5f, Color::White}, {1, Color::White.WithAlpha(0)}}, 70)));
  effect._sheen->takesTouches = false;
  effect.Stop();
  return effect;
}

void DualCharacterCardEffect::Play(const DualCharacterForms& forms) {
  _drive = {};
  _second->sprite = nullptr;
  _loading = std::make_shared<core::Connection>(
      forms.FormB->OnComplete([second = _second](const std::shared_ptr<Sprite>& sprite) {
        if (second) second->sprite = sprite;
      }));
  _second->GetObject().SetActive(true);
  SetEnabled(true);
}

void DualCharacterCardEffect::Stop() {
  _loading = nullptr;
  SetEnabled(false);
  _second->GetObject().SetActive(false);
  _sheen->color = Color::White.WithAlpha(0);
  GetObject().Get<Image>()->color = Color::White;
}

void DualCharacterCardEffect::Update() {
  const float blend = _second->sprite ? _drive.Evaluate(std::min(core::Time::UnscaledDelta(), 1 / 15.f)) : 0;
  const float onTheWay = core::SmoothStep(0, 1, 1 - std::abs(2 * blend - 1));
  _second->color = Color::White.WithAlpha(blend);
  GetObject().Get<Image>()->color = Color::White.WithAlpha(1 - core::InverseLerp(0.5f, 1, blend));
  _sheen->color = Color::White.WithAlpha(onTheWay * 0.7f);
  const core::Vector2 size = theme::RectOf(*this).Size();
  _sheen->GetRect().SetSize({size.x * 0.5f, size.y});
  _sheen->GetRect().SetOffset({(blend - 0.5f) * size.x * 1.4f, 0});
}

void DualCharacterCardEffect::OnCloned(const core::Copies& copies) {
  copies.Follow(_second);
  copies.Follow(_sheen);
}

}  // namespace ui
