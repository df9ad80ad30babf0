#pragma once

#include "engine/core/behaviour.h"

namespace presentation {

// The net, which gives way where the ball touches it.
class NetVisual : public core::Behaviour {
 public:
  void EnableCloth() { _givesWay = true; }
  void DisableCloth() { _givesWay = false; }
  bool GivesWay() const { return _givesWay; }

 private:
  bool _givesWay = true;
};

}  // namespace presentation
