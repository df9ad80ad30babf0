#pragma once

#include "ui/framework/client_services.h"

namespace core {
class Transform;
}

namespace ui {

class AnimatedButton;
class ViewController;

// Adds a button at the foot of `parent` that leads back to an earlier account, for players who aren't new at
// all. The login opens over `over`. Returns null if operators don't want it, or if this device has no login.
AnimatedButton* OfferEarlierAccount(const Services& services, core::Transform& parent, ViewController& over);

}  // namespace ui
