#pragma once

#include "ui/framework/view_controller.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/theme/widgets.h"

namespace assets {
struct Look;
}

namespace ui {

class CelebratingChampion;
class CelebrationStage;
class Group;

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

// Celebrates the purchase of a pass. Closes by itself.
class ProPassPurchaseFeedBackView : public CanvasView {
 public:
  static ProPassPurchaseFeedBackView& Create(std::string_view firstKey, std::string_view secondKey);
  void ShowChampion(const assets::Look& look);  // the champion cheers under a crown
  void ShowIcon(std::string_view icon);

  core::Event<> Ended;

 protected:
  void Update() override;

 private:
  void ShowFilm();
  void ShowBouncingIcon();

  float _second = 0;
  core::Ref<Group> _all;
  core::Ref<CelebrationStage> _stage;
  core::Ref<CelebratingChampion> _champion;
  core::Ref<Image> _icon, _shadow, _plate;
  core::Ref<Text> _title;
};

class ProPassPurchaseFeedBackViewController final
    : public ViewControllerImplementation<ProPassPurchaseFeedBackView> {
 public:
  ProPassPurchaseFeedBackViewController(const Services& services, ProPassPurchaseFeedBackView& view)
      : ViewControllerImplementation(view), _services(services) {
    TView().Ended.Add<&ProPassPurchaseFeedBackViewController::Leave>(this);
  }

 protected:
  void Present() override;

 private:
  void Leave() { SelfDismiss(); }

  const Services _services;
};

// By default celebrates the pro pass, with the player's champion. For other passes, pass their own icon and
// texts.
std::shared_ptr<ProPassPurchaseFeedBackViewController> CreateProPassPurchaseFeedBackViewController(
    const Services& services, std::string_view icon = "",
    std::string_view firstKey = "pro_pass_purchase_feedback_1",
    std::string_view secondKey = "pro_pass_purchase_feedback_2");

}  // namespace ui
