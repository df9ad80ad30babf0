#pragma once

#include "assets/factories/asset_promise.h"
#include "configuration/card_settings.h"
#include "engine/core/behaviour.h"
#include "engine/device/device.h"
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

// How all champions with two forms change, as operators and the device allow it.
struct DualCharacterSettings {
  static inline configuration::DualCharacterEffectMode Mode =
      configuration::DualCharacterEffectMode::Gyroscope;
  static inline std::function<device::Motion()> Motion;  // null: the device can't feel it
  // In the canvases' world, for developers: its place across the picture does where there is no motion.
  static inline std::function<core::Vector2()> Pointer;
};

// Says how far a picture is from its first form (0) to its second (1). By itself it rests on one form, eases over
// to the other, rests, and comes back. A player who turns his phone decides, until he holds it still for a while.
// Images that share a drive change together.
class DualCharacterDrive {
 public:
  DualCharacterDrive();
  void MeasureOn(RectTransform& picture);  // the first one counts
  float Evaluate(float deltaTime);         // moves on once a frame

 private:
  void Hold();
  void Sweep(float deltaTime);
  float Turn(float deltaTime);  // both: to the blend that he wants
  float PointerPlace() const;
  void FollowPlayer(float deltaTime);

  const bool _isInputDriven;
  core::Ref<RectTransform> _picture;
  int64_t _frame = -1;
  float _blend = 0;

  bool _isSweeping = false, _towardsSecond = true;
  float _timer = 0, _duration = 0, _from = 0, _autoProgress = 0;

  float _yawTravelDegrees = 0, _inputProgress = 0;
  float _activeBlend = 0, _stillSeconds = 0;  // since the player last moved it from there
  bool _isAutoplaying = false;
};

// A light that sweeps over the card's background while the forms change. It comes after them, and fades once they
// rest.
class DualCharacterSweep {
 public:
  void Follow(float blend, float deltaTime);
  float Place() const { return _laggedBlend; }  // from one side (0) to the other (1)
  float Strength() const;

 private:
  bool _isFollowing = false;
  float _laggedBlend = 0, _motion = 0;
};

// Lets an image change between both forms, with a light that passes over it on the way. What the image lies on gets
// a light, too.
class DualCharacterCardEffect : public core::Behaviour {
 public:
  CLONEABLE(DualCharacterCardEffect)
  static DualCharacterCardEffect& Of(Image& image);  // adds it, where there is none

  // Without a drive it has one of its own.
  void Play(const DualCharacterForms& forms, std::shared_ptr<DualCharacterDrive> sharedDrive = nullptr);
  void Stop();

 protected:
  void Update() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  void ShowSweep(float blend, float deltaTime);

  std::shared_ptr<DualCharacterDrive> _drive;
  DualCharacterSweep _sweep;
  core::Ref<Image> _backgroundSheen;           // null: it lies on nothing
  core::Ref<Image> _first, _second, _sheen;    // over the image, which is invisible meanwhile
  std::shared_ptr<core::Connection> _loading;  // of the second form
};

}  // namespace ui
