#pragma once

#include "engine/core/task.h"
#include "metagame/model/shop/offer.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace metagame {
class RollingOffer;
}

namespace ui {

class OfferButtonView;
class RollingOfferAssetsFactory;

// The most important offer of the moment, in the drawer at the right edge.
class OfferButton final : public HomePart {
 public:
  OfferButton(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override;
  void Dismiss() override { Remove(); }

 private:
  using Offers = std::vector<std::shared_ptr<const metagame::Offer>>;

  void SetupOfferButtons();
  // Each returns true if its button is shown, or will be.
  bool SetupRollingOfferButton();
  bool SetupOfferButton(const Offers& offers, bool onlyForHome);
  bool SetupPiggyBankButton();
  void SetupDoubleLossOfferButton();
  void AddRollingOfferButton(const std::shared_ptr<metagame::RollingOffer>& offer);
  core::Task<> LoadRollingOffers();
  OfferButtonView& CreateButton(std::string name) const;
  // `update` runs about once a second and returns whether the offer is still valid.
  void Add(OfferButtonView& button, std::function<bool()> update, std::function<void()> clicked);
  void ShowLater(std::function<void(const HubContext& hub)> show) const;  // waits for characters to be loaded
  void Remove();

  const core::Ref<MainMenuView> _home;
  const std::shared_ptr<RollingOfferAssetsFactory> _rollingOffers;
  core::Ref<OfferButtonView> _button;
  std::function<bool()> _update;
  bool _showsNextWhenOver = false;  // true: once this offer ends, the next one is shown
  bool _areRollingOffersUnavailable = false;
};

}  // namespace ui
