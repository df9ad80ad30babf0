#pragma once

#include "ui/framework/client_services.h"

namespace core {
class Transform;
}

namespace ui {

class AnimatedButton;
class ViewController;

// The way back to an earlier account, for who isn't new at all: a button at the foot of the parent. The login comes over
// the given screen. Null: operators don't want it, or there is no login on this device.
AnimatedButton* OfferEarlierAccount(const Services& services, core::Transform& parent, ViewController& over);

}  // namespace ui
