#pragma once

#include "liveops/api/wheels.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

// The colours of a wheel and all around it: a record of the wheels' bundle, "WheelFree" or "WheelPremium".
struct WheelLook {
  std::vector<core::Color> Wedges;  // used in turn
  core::Color Line, Rim, Stand;
  std::vector<core::Color> Bulbs;  // used in turn, too
  std::string Name;                // text key of the name on the arch
};
// Downloads nothing: the screens only open once the bundle is on this device.
core::Task<std::shared_ptr<const WheelLook>> LoadWheelLook(Services services, bool isFree);

// The disc with its prizes, seen from the front. The first prize is at the top.
class WheelFace : public core::Behaviour {
 public:
  static constexpr float Diameter = 1024;  // scale it for other sizes
  static constexpr int Wedges = 14;
  static constexpr float WedgeAngle = 360.f / Wedges;

  static WheelFace& Create(theme::Parent parent);
  void Setup(const Services& services, const WheelLook& look, const liveops::WheelMetadata& wheel);

 private:
  core::Ref<Image> _disc;
};

}  // namespace ui
