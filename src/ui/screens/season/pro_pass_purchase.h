#pragma once

#include "ui/framework/view_controller.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/theme/widgets.h"

namespace ui {

// Returns the weekly product that the player can buy now: the one with free days, if they may have these.
std::string WeeklyPassSku(const Services& services);

// Where the player decided to buy the pass, for statistics.
struct ProPassClick {
  std::string_view Location, Period, PopupKind;
  bool IsAutoShow = false;
  std::string ImpressionId;
};

// Sells the pro pass. Once this has succeeded, the player has everything that the pass includes.
std::shared_ptr<BasicPurchaseHandler> CreateProPassPurchaseHandler(const Services& services,
                                                                   const std::string& sku,
                                                                   const ProPassClick& click);

// Celebrates the purchase of a pro pass. Closes by itself.
class ProPassPurchaseFeedBackView : public CanvasView {
 public:
  static ProPassPurchaseFeedBackView& Create(std::string_view icon, std::string_view firstKey,
                                             std::string_view secondKey);
  void Play(std::function<void()> onComplete);

 private:
  core::Ref<Image> _ground, _rays, _logo;
  core::Ref<Text> _firstLabel, _secondLabel;
};

class ProPassPurchaseFeedBackViewController final
    : public ViewControllerImplementation<ProPassPurchaseFeedBackView> {
 public:
  ProPassPurchaseFeedBackViewController(const Services& services, ProPassPurchaseFeedBackView& view)
      : ViewControllerImplementation(view), _services(services) {}

 protected:
  void Present() override;

 private:
  const Services _services;
};

// By default celebrates the pro pass. For other passes, pass their own icon and texts.
std::shared_ptr<ProPassPurchaseFeedBackViewController> CreateProPassPurchaseFeedBackViewController(
    const Services& services, std::string_view icon = "crown",
    std::string_view firstKey = "pro_pass_purchase_feedback_1",
    std::string_view secondKey = "pro_pass_purchase_feedback_2");

}  // namespace ui
