#include "ui/kit/fx/fx_timeline.h"

namespace ui {

namespace {

class Running final : public animation::TimelineAction {
 public:
  Running(FxTimelineAction action, core::SceneObject& object)
      : _action(std::move(action)),
        _payload{&object, _action.MoveTowardsOrigin, _action.MoveTowardsTarget, false, _action.EventAction} {}

  void OnStart() override {
    for (const auto& effect : _action.effects) {
      if (!effect) continue;
      _implementations.push_back(effect->GetImplementation());
      _implementations.back()->SetInitialState(_payload);
    }
  }
  void OnEnter() override {
    ForAll([&](IFxImplementation& one) { one.Prepare(_payload); });
  }
  void OnFrame(double time, double duration) override {
    ForAll([&](IFxImplementation& one) { one.ExecuteClip(_payload, time, duration); });
  }
  void OnLeave(bool) override {
    ForAll([&](IFxImplementation& one) { one.Complete(_payload); });
  }
  void OnStop() override {
    ForAll([&](IFxImplementation& one) { one.ResetState(_payload); });
    _implementations.clear();
  }

 private:
  template <class F>
  void ForAll(F&& call) {
    if (!_payload.Binding) return;
    for (const auto& one : _implementations) call(*one);
  }
  const FxTimelineAction _action;
  const FxPayload _payload;
  std::vector<std::unique_ptr<IFxImplementation>> _implementations;
};

}  // namespace

animation::TimelineClip FxTimelineClip(double start, double duration, FxTimelineAction action) {
  return {start, duration,
          [action = std::move(action)](animation::Timeline&,
                                       core::Object* binding) -> std::unique_ptr<animation::TimelineAction> {
            auto* object = dynamic_cast<core::SceneObject*>(binding);
            if (!object) return nullptr;
            return std::make_unique<Running>(action, *object);
          }};
}

}  // namespace ui
