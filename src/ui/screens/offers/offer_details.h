#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

class IOfferViewController;

// Explains what an offer holds, over the screen on which it shows, when the player touches it.
class OfferDetails : public core::Object {
 public:
  OfferDetails(const Services& services, ViewController& screen) : _services(services), _screen(&screen) {}
  OfferDetails(const Services& services, IOfferViewController& offer, ViewController& screen);

  void Explain(const std::string& id);  // an outfit, a string, wildcards or shards

 private:
  const Services _services;
  const core::Ref<ViewController> _screen;
};

}  // namespace ui
