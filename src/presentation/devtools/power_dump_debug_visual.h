#pragma once

#include "engine/core/behaviour.h"
#include "match/rules/input/power_dump.h"

namespace ui {
class Text;
}

namespace devtools {

// Shows for two seconds how long the stroke would fly with each kind of power dump.
class PowerDumpDebugVisual : public core::Behaviour {
 public:
  // The label may outlive the screen. It ignores texts from then on.
  static std::shared_ptr<match::IPowerDumpDebugLabel> Create(core::Transform& screen);

 protected:
  void Update() override;

 private:
  void Show(const std::string& text);

  core::Ref<ui::Text> _text;
  double _hidesAt = 0;
};

}  // namespace devtools
