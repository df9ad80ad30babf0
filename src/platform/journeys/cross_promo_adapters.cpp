#include "platform/journeys/cross_promo_adapters.h"

#include "engine/core/text.h"
#include "platform/journeys/player_journey_manager.h"
#include "platform/offers/popup_offers.h"

namespace platform {

namespace {

class CrossPromoEventAdapter final : public ICrossPromoEventSource {
 public:
  CrossPromoEventAdapter(std::shared_ptr<PlayerJourneyManager> journeys, std::shared_ptr<PopupOffers> popups,
                         std::shared_ptr<IPlatformLogger> logger)
      : _journeys(std::move(journeys)), _popups(std::move(popups)), _logger(std::move(logger)) {
    _logger->WithPrefix("[CrossPromoEventAdapter]");
    if (_journeys) _journeys->OnActionTriggered.Add<&CrossPromoEventAdapter::TakeAction>(this);
    if (!_popups) return;
    _popups->OnPopupDelivered.Add<&CrossPromoEventAdapter::TellDelivered>(this);
    _popups->OnPopupClicked.Add<&CrossPromoEventAdapter::TellClicked>(this);
  }

 private:
  void TellDelivered(const std::string& popupId) { OnPopupDelivered(popupId); }
  void TellClicked(const std::string& popupId) { OnPopupClicked(popupId); }

  void TakeAction(const PlayerJourneyState::Action& action) {
    if (action.actionType != PlayerJourneyState::Action::CrossPromoReward) return;
    try {
      const json::Value read = json::Parse(action.payload, "payload");
      const CrossPromoTrigger trigger{TextInPayload(read, "clickLinkId"), TextInPayload(read, "popupId"),
                                      action.actionID};
      if (!trigger.ClickLinkId.empty() && !trigger.PopupId.empty()) OnCrossPromoTriggered(trigger);
    } catch (const core::Error& error) {
      _logger->LogError("Error deserializing cross-promo action payload: {0}", {error.what()});
    }
  }

  const std::shared_ptr<PlayerJourneyManager> _journeys;
  const std::shared_ptr<PopupOffers> _popups;
  const std::shared_ptr<IPlatformLogger> _logger;
};

class CrossPromoActionDelegateAdapter final : public ICrossPromoActionDelegate {
 public:
  CrossPromoActionDelegateAdapter(std::shared_ptr<PlayerJourneyManager> journeys,
                                  std::shared_ptr<PopupOffers> popups,
                                  std::shared_ptr<IPlatformLogger> logger)
      : _journeys(std::move(journeys)), _popups(std::move(popups)), _logger(std::move(logger)) {
    _logger->WithPrefix("[CrossPromoActionDelegateAdapter]");
  }

  core::Task<bool> ShowPopup(std::string popupId) override {
    const Result<> shown = _popups ? _popups->TryShowingPopupById(popupId)
                                   : Result<>::Error(core::Error("PopupOffers service is not enabled"));
    return core::Task<bool>::Completed(Tell("show popup " + popupId, shown));
  }

  core::Task<bool> ConfirmAction(std::string actionId) override {
    Result<> confirmed = Result<>::Error(core::Error("PlayerJourney service is not available"));
    if (_journeys) confirmed = co_await _journeys->ConfirmAction(actionId);
    co_return Tell("confirm action " + actionId, confirmed);
  }

 private:
  bool Tell(const std::string& what, const Result<>& result) const {
    if (!result.IsSuccessful())
      _logger->LogError("Failed to {0} because of an error: {1}", {what, result.Exception()->what()});
    return result.IsSuccessful();
  }

  const std::shared_ptr<PlayerJourneyManager> _journeys;
  const std::shared_ptr<PopupOffers> _popups;
  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace

std::shared_ptr<ICrossPromoEventSource> MakeCrossPromoEventAdapter(
    std::shared_ptr<PlayerJourneyManager> journeys, std::shared_ptr<PopupOffers> popups,
    std::shared_ptr<IPlatformLogger> logger) {
  return core::Make<CrossPromoEventAdapter>(std::move(journeys), std::move(popups), std::move(logger));
}

std::shared_ptr<ICrossPromoActionDelegate> MakeCrossPromoActionDelegate(
    std::shared_ptr<PlayerJourneyManager> journeys, std::shared_ptr<PopupOffers> popups,
    std::shared_ptr<IPlatformLogger> logger) {
  return core::Make<CrossPromoActionDelegateAdapter>(std::move(journeys), std::move(popups),
                                                     std::move(logger));
}

}  // namespace platform
