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

  // Accepts the id of either form; `spriteFor` chooses the pictures. Returns nullopt for champions with only
  // one form.
  using SpriteFor = std::function<assets::SpritePromise(std::string_view itemId)>;
  static std::optional<DualCharacterForms> Resolve(std::string_view characterId,
                                                   const metagame::ItemConfigCollection& items,
                                                   const assets::ItemAssetsFactory& assets,
                                                   const SpriteFor& spriteFor);
};

// How the pictures of champions with two forms change: operators decide, and the device must allow it.
struct DualCharacterSettings {
  static inline configuration::DualCharacterEffectMode Mode =
      configuration::DualCharacterEffectMode::Gyroscope;
  static inline std::function<device::Motion()> Motion;  // null: the device can't sense motion
  // For developers, whose machines can't sense motion: returns a pointer's place in the canvases' world
  // space. The further right it is on the picture, the more the second form shows.
  static inline std::function<core::Vector2()> Pointer;
};

// Determines how far a picture is from its first form (0) to its second (1). By itself it rests on one form,
// eases over to the other, rests, and comes back. Players take over by turning their phone, until they hold
// it still for a while. Images that share a drive change together.
class DualCharacterDrive {
 public:
  DualCharacterDrive();
  void MeasureOn(RectTransform& picture);  // only the first call counts
  float Evaluate(float deltaTime);         // advances once a frame

 private:
  void Hold();
  void Sweep(float deltaTime);
  float Turn();  // follows the device as it turns, and returns the blend for its angle
  float PointerPlace() const;
  void FollowPlayer(float deltaTime);

  const bool _isInputDriven;
  core::Ref<RectTransform> _picture;
  int64_t _frame = -1;
  float _blend = 0;

  bool _isSweeping = false, _towardsSecond = true;
  float _timer = 0, _duration = 0, _from = 0, _autoProgress = 0;

  float _yawTravelDegrees = 0, _inputProgress = 0;
  float _activeBlend = 0, _stillSeconds = 0;  // time since the player last moved away from `_activeBlend`
  bool _isAutoplaying = false;
};

// A light that sweeps over the card's background while the forms change. It lags behind them, and fades once
// they rest.
class DualCharacterSweep {
 public:
  void Follow(float blend, float deltaTime);
  float Place() const { return _laggedBlend; }  // from one side (0) to the other (1)
  float Strength() const;

 private:
  bool _isFollowing = false;
  float _laggedBlend = 0, _motion = 0;
};

// Makes an image change between both forms while a light passes over it. The background on which the image
// lies gets a light, too.
class DualCharacterCardEffect : public core::Behaviour {
 public:
  CLONEABLE(DualCharacterCardEffect)
  static DualCharacterCardEffect& Of(Image& image);  // adds the effect if there is none

  // Without `sharedDrive`, the effect has its own drive.
  void Play(const DualCharacterForms& forms, std::shared_ptr<DualCharacterDrive> sharedDrive = nullptr);
  void Stop();
  void SetTint(core::Color tint) { _tint = tint; }  // of both forms, until Stop

 protected:
  void Update() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  void ShowSweep(float blend, float deltaTime);

  std::shared_ptr<DualCharacterDrive> _drive;
  DualCharacterSweep _sweep;
  core::Color _tint = core::Color::White;
  core::Ref<Image> _backgroundSheen;           // null: the image has no background
  core::Ref<Image> _first, _second, _sheen;    // over the image, which is invisible while these show
  std::shared_ptr<core::Connection> _loading;  // loads the picture of the second form
};

}  // namespace ui
