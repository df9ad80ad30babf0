#pragma once

#include "engine/core/behaviour.h"
#include "modes/pop_a_barrel/pop_a_barrel_interfaces.h"

namespace render {
class MeshFilter;
class ParticleSystem;
}  // namespace render

// The objects on the court of a pop-a-barrel match. Balls can hit them even in programs that draw
// nothing.
namespace modes {

class BarrelSign;
struct BarrelType;

// A barrel that hangs over the court and swings a little.
class PopABarrelBarrelView : public core::Behaviour, public IPopABarrelBarrelView {
 public:
  static PopABarrelBarrelView& Create();  // unseen until it gets its first hit points

  void SetGoldenClock(bool goldenClockMatch);  // call before SetBarrelType
  void SetPosition(core::Vector3 position) override;
  void SetScale(core::Vector3 scale) override;
  void SetBarrelType(std::string_view barrelType) override;
  void SetHitPoints(int32_t currentHitPoints, int32_t totalHitPoints, bool bombBreak,
                    bool barrelSpawn) override;
  bool IsColliderOwner(const physics::Collider& collider) const override;

 protected:
  void Update() override;

 private:
  void GrowIn();
  void Shudder();
  void Break(bool byBomb);
  void SetLit(bool isLit);

  core::Ref<core::SceneObject> _barrelObject, _colliderObject;
  core::Ref<render::MeshFilter> _shape;
  core::Ref<BarrelSign> _sign;
  core::Ref<render::ParticleSystem> _spawn, _hit, _break, _bombBreak, _glow, _glitter;
  const BarrelType* _type = nullptr;
  bool _goldenClockMatch = false;
};

// The box into which bombs belong.
class PopABarrelBombBoxView : public core::Behaviour, public IPopABarrelBombBoxView {
 public:
  static PopABarrelBombBoxView& Create();

  void PlayExplosion() override;
  void SetPosition(core::Vector3 position) override;
  bool IsColliderOwner(const physics::Collider& collider) const override;

 private:
  core::Ref<core::SceneObject> _colliderObject;
  core::Ref<render::ParticleSystem> _bombHit;
};

core::SceneObject& CreatePopABarrelBomb();  // what a ball looks like as a bomb

class PopABarrelBombView : public core::Behaviour {
 public:
  static PopABarrelBombView& Create();

  void PlayExplosion(core::Vector3 position);  // one at a time

 private:
  core::Ref<render::ParticleSystem> _bombExplosion;
};

}  // namespace modes
