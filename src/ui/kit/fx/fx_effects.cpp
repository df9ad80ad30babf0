/*
 * Carries out the effects: each settings object makes a run that changes the bound object over
 * time and can put it back. A run is driven through SetInitialState, Prepare, ExecuteClip for the
 * frames, Complete and ResetState, and the order matters because later steps read what earlier
 * ones stored. The original value, kept for ResetState, is held apart from the start value that
 * frames interpolate from. Frames are computed from that start value and the elapsed share, not
 * from the previous frame, so frame rate doesn't change the path. Runs refer to their settings
 * without copying them, so the effect must outlive them.
 */
#include "ui/kit/fx/fx_effects.h"

#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/image.h"

namespace ui {

using core::SceneObject;
using core::Vector2;
using core::Vector3;

namespace {

// The cast isn't checked, so effects that use this need a bound object whose transform is a
// RectTransform.
RectTransform& RectOf(const FxPayload& payload) {
  return static_cast<RectTransform&>(payload.Binding->GetTransform());
}

// The original of a value that an effect changes, kept in order to restore it.
template <class T>
class Remembered {
 public:
  void Keep(T value) { _value = std::move(value); }
  template <class F>
  void GiveBack(F&& restore) {
    // The store is emptied before `restore` runs, so a second ResetState, or one without a
    // SetInitialState before it, does nothing and can't overwrite later changes with an old value.
    if (const std::optional<T> value = std::exchange(_value, std::nullopt)) restore(*value);
  }
  // Valid only between Keep and GiveBack, because dereferencing an empty optional is undefined.
  const T& Value() const { return *_value; }

 private:
  std::optional<T> _value;
};

template <class Settings>
class Implementation : public IFxImplementation {
 public:
  explicit Implementation(const Settings& settings) : _settings(settings) {}

 protected:
  static float Share(double frameTime, double duration) {
    // 0.15 s of 0.3 s gives 0.5. With no duration, the share jumps from 0 to 1 as soon as time has
    // passed, which avoids dividing by zero. The default Complete passes a duration of 1, so its 0
    // or 1 comes through unchanged.
    return duration > 0 ? float(frameTime / duration) : frameTime > 0 ? 1.f : 0.f;
  }
  // The curve's value isn't limited here. Effects that mustn't overshoot clamp it themselves.
  float Eased(double frameTime, double duration) const {
    return _settings.EaseCurve.Evaluate(Share(frameTime, duration));
  }
  const Settings& _settings;  // part of the effect, which the action keeps alive during the run
};

// Sets the transparency of an object with all its children, and restores it.
class Fader {
 public:
  void Remember(const FxPayload& payload) {
    const Group* group = payload.Binding->Get<Group>();
    // An object without a Group counts as opaque. If Set adds one later, Restore writes 1 to it
    // and leaves it on the object.
    _alpha.Keep(group ? group->alpha : 1);
  }
  void Set(const FxPayload& payload, float alpha) {
    Group* group = payload.Binding->Get<Group>();
    (group ? *group : payload.Binding->Add<Group>()).alpha = alpha;
  }
  void Restore(const FxPayload& payload) {
    _alpha.GiveBack([&](float alpha) {
      // Unlike Set, this doesn't add a missing Group: without one there is no alpha to put back.
      if (Group* group = payload.Binding->Get<Group>()) group->alpha = alpha;
    });
  }

 private:
  Remembered<float> _alpha;
};

// Switches the object's active flag once, in Prepare, and has nothing to do per frame. `_inEffect`
// records that Prepare ran, so ResetState leaves the object alone if the run was stopped before it
// began.
class FxActiveImpl : public Implementation<FxActiveEffect> {
 public:
  using Implementation::Implementation;
  void SetInitialState(const FxPayload& payload) override { _initialState = payload.Binding->IsActiveSelf(); }
  void Prepare(const FxPayload& payload) override {
    _inEffect = true;
    payload.Binding->SetActive(_settings.active);
  }
  void Complete(const FxPayload&) override {}
  void ResetState(const FxPayload& payload) override {
    if (std::exchange(_inEffect, false)) payload.Binding->SetActive(_initialState);
  }

 private:
  bool _initialState = false, _inEffect = false;
};

// Fades between two alphas. ExecuteClip doesn't look at Revert: a reversed run begins at
// FinalAlpha in Prepare, and the default Complete ends it at share 0, which is StartAlpha with a
// straight curve.
class FxAlphaImpl : public Implementation<FxAlphaEffect> {
 public:
  using Implementation::Implementation;
  void SetInitialState(const FxPayload& payload) override { _fader.Remember(payload); }
  void Prepare(const FxPayload& payload) override {
    _fader.Set(payload, payload.Revert ? _settings.FinalAlpha : _settings.StartAlpha);
  }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    _fader.Set(payload,
               core::LerpUnclamped(_settings.StartAlpha, _settings.FinalAlpha, Eased(frameTime, duration)));
  }
  void ResetState(const FxPayload& payload) override { _fader.Restore(payload); }

 private:
  Fader _fader;
};

// Creates a box that covers all of `parent`.
core::Ref<Image> CreateCover(RectTransform& parent, core::Color color) {
  RectTransform& rect = RectTransform::Create("cover", &parent);
  rect.SetAnchors({0, 0}, {1, 1});
  rect.Fill();
  SizeHints hints = rect.Hints();
  hints.ignored = true;
  rect.SetHints(hints);
  auto& cover = rect.GetObject().Add<Image>();
  cover.surface = Surface(color);
  // The cover is only decoration, so it must not catch touches meant for what lies beneath it.
  cover.takesTouches = false;
  return &cover;
}

// Creates a sibling of `covered` with the same place and size.
RectTransform& CreateDouble(const RectTransform& covered) {
  RectTransform& rect = RectTransform::Create("double", covered.Parent());
  rect.SetSiblingIndex(covered.SiblingIndex() + 1);
  SizeHints hints;
  hints.ignored = true;
  rect.SetHints(hints);
  // Place and size are copied once. If the covered object moves or is resized afterwards, the
  // double doesn't follow.
  rect.SetPivot(covered.Pivot());
  rect.SetSize(covered.Size());
  rect.SetLocalPosition(covered.LocalPosition());
  return rect;
}

// Hides the object behind a growing box and shows it when the box withdraws. The box sits inside a
// double, a sibling of the object, so the box's anchors are shares of the object's area. The
// double exists from the first Prepare until ResetState.
class FxBoxRevealImpl : public Implementation<FxBoxRevealEffect> {
 public:
  using Implementation::Implementation;
  void SetInitialState(const FxPayload& payload) override { _fader.Remember(payload); }
  void Prepare(const FxPayload& payload) override {
    // The box isn't the object's child, because it must be visible while the object isn't.
    if (!_box) _box = CreateCover(CreateDouble(RectOf(payload)), _settings.BoxColor);
    Show(payload, 0);
  }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    Show(payload, Share(frameTime, duration));
  }
  void ResetState(const FxPayload& payload) override {
    // The box's parent is the double made in Prepare, not the object or its parent, so this
    // removes the helper objects together.
    if (_box) _box->GetTransform().Parent()->GetObject().Destroy();
    _box = nullptr;
    _fader.Restore(payload);
  }

 private:
  // The box grows from one side until it covers the object, then shrinks towards the other side.
  void Show(const FxPayload& payload, float share) {
    // The curve runs once in each half. With a straight curve, a share of 0.2 gives a part of 0.4
    // and a box from 0 to 0.4; a share of 0.7 also gives 0.4, but the box reaches from 0.4 to 1.
    // At exactly 0.5 the second half begins with part 0, so the box covers everything.
    const bool isCovering = share < 0.5f;
    const float part = core::Clamp01(_settings.EaseCurve.Evaluate(isCovering ? share * 2 : share * 2 - 1));
    float from = isCovering ? 0 : part, to = isCovering ? part : 1;
    // Mirrors the span: 0 to 0.4 becomes 0.6 to 1. The pair is computed before either variable is
    // assigned, so the new `from` can't spoil `to`.
    if (_settings.Direction == RevealDirection::RightToLeft) std::tie(from, to) = std::pair(1 - to, 1 - from);
    _box->GetRect().SetAnchors({from, 0}, {to, 1});
    // The object appears abruptly rather than fading. The switch comes at the half, where a curve
    // from 0 to 1 has the box covering it completely.
    _fader.Set(payload, isCovering ? 0 : 1);
  }
  core::Ref<Image> _box;
  Fader _fader;
};

// Tints the object's Graphic, which must exist. `_initial` serves only the restoring, while
// `_start` is read again in Prepare, so the blend begins from the colour shown at that moment.
class FxColorImpl : public Implementation<FxColorEffect> {
 public:
  using Implementation::Implementation;
  void SetInitialState(const FxPayload& payload) override { _initial.Keep(GraphicOf(payload).color); }
  void Prepare(const FxPayload& payload) override { _start = GraphicOf(payload).color; }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    const core::Color color = _settings.ColorGradient.Evaluate(float(frameTime), Share(frameTime, duration));
    core::Color& shown = GraphicOf(payload).color;
    switch (_settings.Blend) {
      case BlendMode::Mix: shown = Lerp(_start, color, float(frameTime)); break;
      case BlendMode::Add:
        // Adds to `_start` rather than to the shown colour, so repeated frames don't pile up: a
        // red of 0.2 plus 0.3 stays at 0.5.
        shown = {_start.r + color.r, _start.g + color.g, _start.b + color.b, _start.a + color.a};
        break;
      case BlendMode::Multiply: shown = _start * color; break;
      // Red, green and blue aren't written, so they keep what they have at that moment, even if
      // something else changed them during the run.
      case BlendMode::AlphaOnly: shown.a = color.a; break;
    }
  }
  void ResetState(const FxPayload& payload) override {
    _initial.GiveBack([&](core::Color color) { GraphicOf(payload).color = color; });
  }

 private:
  static Graphic& GraphicOf(const FxPayload& payload) { return *payload.Binding->Get<Graphic>(); }
  Remembered<core::Color> _initial;
  core::Color _start;
};

class FxEventStartImpl : public IFxImplementation {
 public:
  void Prepare(const FxPayload& payload) override {
    // Calling an empty std::function throws, so an action without a start event is skipped.
    if (payload.onActionStartWithDelay) payload.onActionStartWithDelay(0);
  }
};

// Shifts the object by DeltaPosition from where it is at Prepare; the z part is ignored.
class FxMoveImpl : public Implementation<FxMoveEffect> {
 public:
  using Implementation::Implementation;
  void SetInitialState(const FxPayload& payload) override { _initial.Keep(RectOf(payload).Offset()); }
  void Prepare(const FxPayload& payload) override { _start = RectOf(payload).Offset(); }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    const float share = Eased(frameTime, duration);
    const Vector2 way{_settings.DeltaPosition.x, _settings.DeltaPosition.y};
    // From x = 10 with a delta of 100, a curve value of 0.25 gives 35. A value of 1.1 gives 120,
    // or 110 if Clamped.
    RectOf(payload).SetOffset(_start + way * (_settings.Clamped ? core::Clamp01(share) : share));
  }
  void ResetState(const FxPayload& payload) override {
    _initial.GiveBack([&](Vector2 offset) { RectOf(payload).SetOffset(offset); });
  }

 private:
  Remembered<Vector2> _initial;
  Vector2 _start;
};

// Moves the object within its parent.
template <class Settings>
class Mover : public Implementation<Settings> {
 public:
  using Implementation<Settings>::Implementation;
  void SetInitialState(const FxPayload& payload) override {
    _initial.Keep(payload.Binding->GetTransform().LocalPosition());
  }
  void ResetState(const FxPayload& payload) override {
    _initial.GiveBack([&](Vector3 position) { payload.Binding->GetTransform().SetLocalPosition(position); });
  }

 protected:
  static void MoveTo(const FxPayload& payload, Vector3 position) {
    payload.Binding->GetTransform().SetLocalPosition(position);
  }
  Remembered<Vector3> _initial;
  Vector3 _start, _final;
};

// Moves the object between two other transforms, regardless of where it was itself. Both must be
// set, and their positions are read once in Prepare, so moving them during the run has no effect.
// `this->` is required because the base class depends on a template parameter.
template <class Settings>
class FxMoveTowardsImpl : public Mover<Settings> {
 public:
  using Mover<Settings>::Mover;
  void Prepare(const FxPayload& payload) override {
    this->_start = payload.OriginTransform->LocalPosition();
    this->_final = payload.TargetTransform->LocalPosition();
  }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    const Vector3 start = this->_start, final = this->_final;
    const float eased = core::Clamp01(this->Eased(frameTime, duration));
    if constexpr (std::same_as<Settings, FxMoveTowardsWithCurveEffect>) {
      // The control point lies in the box between start and final, each axis with its own share.
      // From (0, 0) to (100, 100) with control shares 1 and 0, it is (100, 0).
      const Vector3 control{core::Lerp(start.x, final.x, this->_settings.ControlPointX),
                            core::Lerp(start.y, final.y, this->_settings.ControlPointY), 0};
      const float share = this->Share(frameTime, duration);
      // With a straight curve this is a quadratic Bézier. In the example above, a share of 0.5
      // gives the inner points (50, 0) and (100, 50), and the result (75, 25). EaseCurve acts only
      // on the outer step.
      this->MoveTo(payload, Lerp(Lerp(start, control, share), Lerp(control, final, share), eased));
    } else {
      this->MoveTo(payload, Lerp(start, final, eased));
    }
  }
};

// Turns the object to the absolute angles in EulerAngles, with a separate curve for each axis. The
// original is kept as a quaternion, so restoring it needs no conversion through Euler angles.
class FxRotateImpl : public Implementation<FxRotateEffect> {
 public:
  using Implementation::Implementation;
  void SetInitialState(const FxPayload& payload) override {
    _initial.Keep(payload.Binding->GetTransform().LocalRotation());
  }
  void Prepare(const FxPayload& payload) override {
    _start = payload.Binding->GetTransform().LocalRotation().EulerAngles();
  }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    const float share = Share(frameTime, duration);
    const auto turned = [&](float from, float to, const core::Curve& curve) {
      // Angles are blended as plain numbers, not by the shortest way: from 350 to 10, a curve
      // value of 0.5 gives 180.
      return core::Lerp(from, to, curve.Evaluate(share));
    };
    const Vector3& to = _settings.EulerAngles;
    payload.Binding->GetTransform().SetLocalRotation(core::Quaternion::Euler(
        turned(_start.x, to.x, _settings.RotationCurveX), turned(_start.y, to.y, _settings.RotationCurveY),
        turned(_start.z, to.z, _settings.RotationCurveZ)));
  }
  void ResetState(const FxPayload& payload) override {
    _initial.GiveBack(
        [&](core::Quaternion rotation) { payload.Binding->GetTransform().SetLocalRotation(rotation); });
  }

 private:
  Remembered<core::Quaternion> _initial;
  Vector3 _start;
};

class FxScaleImpl : public Implementation<FxScaleEffect> {
 public:
  using Implementation::Implementation;
  void SetInitialState(const FxPayload& payload) override {
    _initial.Keep(payload.Binding->GetTransform().LocalScale());
  }
  void Prepare(const FxPayload& payload) override {
    if (payload.Revert) return;  // in reverse, the object shrinks to nothing, whatever StartScale is
    _start = _settings.StartScale;
    payload.Binding->GetTransform().SetLocalScale(_start);
  }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    const float share = Eased(frameTime, duration);
    // From scale 0 to 1, a curve value of 1.2 shows 1 with Clamp and 1.2 without, which allows a
    // springy overshoot.
    payload.Binding->GetTransform().SetLocalScale(
        LerpUnclamped(_start, _settings.FinalScale, _settings.Clamp ? core::Clamp01(share) : share));
  }
  void ResetState(const FxPayload& payload) override {
    _initial.GiveBack([&](Vector3 scale) { payload.Binding->GetTransform().SetLocalScale(scale); });
  }

 private:
  Remembered<Vector3> _initial;
  Vector3 _start;
};

// Fades the object in while a light on top of it fades out. The light is the object's child, so it
// moves with the object, and the fader's alpha applies to it too.
class FxShineImpl : public Implementation<FxShineEffect> {
 public:
  using Implementation::Implementation;
  void SetInitialState(const FxPayload& payload) override { _fader.Remember(payload); }
  void Prepare(const FxPayload& payload) override {
    _fader.Set(payload, payload.Revert ? 1 : 0);
    if (!_light) _light = CreateCover(RectOf(payload), _settings.RectColor);
    // A ShapeMask is added only next to an Image and only if the object has none. `_mask`
    // therefore refers just to a mask that this run added, and ResetState can't remove one that
    // was there before.
    if (payload.Binding->Get<Image>() && !payload.Binding->Get<ShapeMask>())
      _mask = &payload.Binding->Add<ShapeMask>();
  }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    const float share = Eased(frameTime, duration);
    // RectColor was put into the light's surface. The fade changes the separate `color`, so the
    // setting itself stays as it is.
    _light->color.a = core::Clamp01(1 - share);
    _fader.Set(payload, share);
  }
  void ResetState(const FxPayload& payload) override {
    if (_light) _light->GetObject().Destroy();
    if (_mask) payload.Binding->Remove(*_mask);
    _light = nullptr;
    _mask = nullptr;
    _fader.Restore(payload);
  }

 private:
  core::Ref<Image> _light;
  core::Ref<ShapeMask> _mask;
  Fader _fader;
};

// Resizes the object, either in absolute units or relative to its original size. SetInitialState
// must come before the other steps, since Show reads the remembered size.
class FxSizeImpl : public Implementation<FxSizeEffect> {
 public:
  using Implementation::Implementation;
  void SetInitialState(const FxPayload& payload) override { _initial.Keep(RectOf(payload).Size()); }
  void Prepare(const FxPayload& payload) override { Show(payload, 0); }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    Show(payload, core::Clamp01(Eased(frameTime, duration)));
  }
  // Goes to the final size directly, so the end doesn't depend on the curve's last value.
  void Complete(const FxPayload& payload) override { Show(payload, 1); }
  void ResetState(const FxPayload& payload) override {
    _initial.GiveBack([&](Vector2 size) { SetSize(payload, size); });
  }

 private:
  void Show(const FxPayload& payload, float share) {
    const Vector2 own = _initial.Value();
    const auto sized = [&](float from, float to, float size) {
      // For a width of 200 going from 0.5 to 1, a share of 0.5 gives 0.75 × 200 = 150. With
      // AbsoluteValues, going from 100 to 300 gives 200, whatever the original width.
      return core::Lerp(from, to, share) * (_settings.AbsoluteValues ? 1 : size);
    };
    SetSize(payload, {sized(_settings.StartWidth, _settings.FinalWidth, own.x),
                      sized(_settings.StartHeight, _settings.FinalHeight, own.y)});
  }
  void SetSize(const FxPayload& payload, Vector2 size) const {
    RectTransform& rect = RectOf(payload);
    const Vector2 now = rect.Size();
    // An axis that isn't affected gets its current size, not the remembered one, so restoring
    // doesn't undo changes made to it elsewhere.
    rect.SetSize({_settings.AffectWidth ? size.x : now.x, _settings.AffectHeight ? size.y : now.y});
  }
  Remembered<Vector2> _initial;
};

class FxSlideImpl : public Mover<FxSlideEffect> {
 public:
  using Mover::Mover;
  void Prepare(const FxPayload& payload) override {
    const Vector2 screen = Canvas::ScreenSize() * 2;
    // The destination is the place at Prepare. The switch then replaces one coordinate of the
    // start, and the other stays. On a screen 1080 high, an object at (40, 100) starts from (40,
    // 2160) for TopToBottom.
    _start = _final = payload.Binding->GetTransform().LocalPosition();
    switch (_settings.Mode) {
      case SlideMode::TopToBottom: _start.y = screen.y; break;
      case SlideMode::BottomToTop: _start.y = -screen.y; break;
      case SlideMode::LeftToRight: _start.x = -screen.x; break;
      case SlideMode::RightToLeft: _start.x = screen.x; break;
    }
    MoveTo(payload, _start);
  }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    MoveTo(payload, LerpUnclamped(_start, _final, Eased(frameTime, duration)));
  }
};

class FxWheelImpl : public Mover<FxWheelEffect> {
 public:
  using Mover::Mover;
  void SetInitialState(const FxPayload& payload) override {
    Mover::SetInitialState(payload);
    if (!payload.Revert) payload.Binding->SetActive(false);  // hidden until Prepare
  }
  void Prepare(const FxPayload& payload) override {
    const Vector2 size = RectOf(payload).Size();
    // Starts from the remembered position, not the current one, so another Prepare in the same run
    // doesn't shift the goal. An object 80 high at y = 100 starts at 180 for TopToBottom.
    _start = _final = _initial.Value();
    switch (_settings.Mode) {
      case SlideMode::TopToBottom: _start.y += size.y; break;
      case SlideMode::BottomToTop: _start.y -= size.y; break;
      case SlideMode::LeftToRight: _start.x -= size.x; break;
      case SlideMode::RightToLeft: _start.x += size.x; break;
    }
    MoveTo(payload, _start);
    // Shown only after the move, so that it doesn't appear at its final place first.
    payload.Binding->SetActive(true);
  }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    MoveTo(payload, Lerp(_start, _final, Eased(frameTime, duration)));
  }
};

// Passes each step to the nested runs in the order of Effects, with the same time and duration.
// Where two effects write the same property, the later one wins. Entries of Effects must not be
// null.
class FxTimelineImpl : public IFxImplementation {
 public:
  explicit FxTimelineImpl(const FxTimelineEffect& settings) {
    for (const auto& effect : settings.Effects) _implementations.push_back(effect->GetImplementation());
  }
  void SetInitialState(const FxPayload& payload) override {
    for (const auto& one : _implementations) one->SetInitialState(payload);
  }
  void Prepare(const FxPayload& payload) override {
    for (const auto& one : _implementations) one->Prepare(payload);
  }
  void ExecuteClip(const FxPayload& payload, double frameTime, double duration) override {
    for (const auto& one : _implementations) one->ExecuteClip(payload, frameTime, duration);
  }
  void Complete(const FxPayload& payload) override {
    // Forwarded rather than left to the base class, whose Complete would call ExecuteClip and so
    // bypass the nested runs' own Complete.
    for (const auto& one : _implementations) one->Complete(payload);
  }
  void ResetState(const FxPayload& payload) override {
    for (const auto& one : _implementations) one->ResetState(payload);
  }

 private:
  std::vector<std::unique_ptr<IFxImplementation>> _implementations;
};

}  // namespace

using Made = std::unique_ptr<IFxImplementation>;
// Each call makes a new run with its own remembered values, so one effect can serve several
// objects at once. Passing `*this` lends the settings to the run without sharing ownership.
Made FxActiveEffect::GetImplementation() const { return std::make_unique<FxActiveImpl>(*this); }
Made FxAlphaEffect::GetImplementation() const { return std::make_unique<FxAlphaImpl>(*this); }
Made FxBoxRevealEffect::GetImplementation() const { return std::make_unique<FxBoxRevealImpl>(*this); }
Made FxColorEffect::GetImplementation() const { return std::make_unique<FxColorImpl>(*this); }
Made FxEventStartEffect::GetImplementation() const { return std::make_unique<FxEventStartImpl>(); }
Made FxMoveEffect::GetImplementation() const { return std::make_unique<FxMoveImpl>(*this); }
Made FxMoveTowardsEffect::GetImplementation() const {
  // The settings type selects the straight or the curved path at compile time.
  return std::make_unique<FxMoveTowardsImpl<FxMoveTowardsEffect>>(*this);
}
Made FxMoveTowardsWithCurveEffect::GetImplementation() const {
  return std::make_unique<FxMoveTowardsImpl<FxMoveTowardsWithCurveEffect>>(*this);
}
Made FxRotateEffect::GetImplementation() const { return std::make_unique<FxRotateImpl>(*this); }
Made FxScaleEffect::GetImplementation() const { return std::make_unique<FxScaleImpl>(*this); }
Made FxShineEffect::GetImplementation() const { return std::make_unique<FxShineImpl>(*this); }
Made FxSizeEffect::GetImplementation() const { return std::make_unique<FxSizeImpl>(*this); }
Made FxSlideEffect::GetImplementation() const { return std::make_unique<FxSlideImpl>(*this); }
Made FxWheelEffect::GetImplementation() const { return std::make_unique<FxWheelImpl>(*this); }
Made FxTimelineEffect::GetImplementation() const { return std::make_unique<FxTimelineImpl>(*this); }

}  // namespace ui
