#pragma once

#include "engine/core/behaviour.h"
#include "match/rules/input/power_dump.h"

namespace ui {
class Text;
}

namespace devtools {

// Shows for two seconds what each kind of power dump makes of the swipe.
class PowerDumpDebugVisual : public core::Behaviour {
 public:
  // What is told after the screen has gone is lost.
  static std::shared_ptr<match::IPowerDumpDebugLabel> Create(core::Transform& screen);

 protected:
  void Update() override;

 private:
  void Show(const std::string& text);

  core::Ref<ui::Text> _text;
  double _hidesAt = 0;
};

}  // namespace devtools
