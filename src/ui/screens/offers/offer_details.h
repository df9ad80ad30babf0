#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

class IOfferViewController;

// Explains an offer's contents on top of the offer's screen when the player touches them.
class OfferDetails : public core::Object {
 public:
  OfferDetails(const Services& services, ViewController& screen) : _services(services), _screen(&screen) {}
  OfferDetails(const Services& services, IOfferViewController& offer, ViewController& screen);

  void Explain(const std::string& id);  // `id`: an outfit, a string, wildcards or shards

 private:
  const Services _services;
  const core::Ref<ViewController> _screen;
};

}  // namespace ui
