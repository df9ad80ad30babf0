#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/behaviour.h"
#include "engine/ui/image.h"

namespace assets {
class ItemAssetsFactory;
}
namespace metagame {
class ItemConfigCollection;
}

namespace ui {

// The pictures of a champion who has two forms.
struct DualCharacterForms {
  assets::SpritePromise FormA, FormB;

  // Of either form's id, in the pictures that the caller chooses. None for other champions.
  using SpriteFor = std::function<assets::SpritePromise(std::string_view itemId)>;
  static std::optional<DualCharacterForms> Resolve(std::string_view characterId,
                                                   const metagame::ItemConfigCollection& items,
                                                   const assets::ItemAssetsFactory& assets,
                                                   const SpriteFor& spriteFor);
};

// Rests on one form, eases over to the other, rests, and comes back. 0 is the first form, 1 the second.
class DualCharacterDrive {
 public:
  DualCharacterDrive();
  float Evaluate(float deltaTime);

 private:
  void Hold();

  bool _isSweeping = false, _towardsSecond = true;
  float _timer = 0, _duration = 0, _blend = 0;
};

// Lets an image change between both forms, with a light that passes over it on the way.
class DualCharacterCardEffect : public core::Behaviour {
 public:
  CLONEABLE(DualCharacterCardEffect)
  static DualCharacterCardEffect& Of(Image& image);  // adds it, where there is none

  void Play(const DualCharacterForms& forms);
  void Stop();

 protected:
  void Update() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  DualCharacterDrive _drive;
  core::Ref<Image> _second, _sheen;
  std::shared_ptr<core::Connection> _loading;  // of the second form
};

}  // namespace ui
