#pragma once

#include "analytics/event_records.h"
#include "metagame/shop/rolling_offer.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/offers/offer_assets.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/sound/rolling_offer_audio_collection.h"
#include "ui/theme/widgets.h"

namespace ui {

class BasicPurchaseHandler;
class BuyButtonView;
class DateCountdown;
class Image;
class IWalletViewController;
class OfferContentsView;
class OfferDetails;
class PurchaseLoadingModal;
class RollingOfferAssetsFactory;

// Still locked, available now, or already taken.
ENUM(MilestoneState, int32_t, Locked, Available, Claimed)

// One step of a rolling offer.
class RollingOfferMilestoneView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{335, 900};
  static RollingOfferMilestoneView& Create(theme::Parent parent, int32_t number);

  core::Event<> Clicked;

  OfferContentsView& Contents() const { return *_contents; }
  void SetPrice(const metagame::BuyInfo& price, std::string_view iapPrice);
  void Customize(const OfferAssets& assets);
  void SetState(MilestoneState state);

  void PlayIntroFx(float delay);
  void PlayBuySuccessFx();
  void PlayUnlockFx(std::function<void()> done);
  void PlayLockedFx();

 private:
  core::Ref<Image> _border, _background, _shade, _lock;
  core::Ref<OfferContentsView> _contents;
  core::Ref<BuyButtonView> _price;
  core::Ref<core::SceneObject> _claimed;
};

// Three steps side by side, and the time left.
class RollingOfferPopupView : public PopupView {
 public:
  static RollingOfferPopupView& Create();

  core::Event<> Updated;  // each frame

  void SetHeading(const LocalizedString& title);
  void SetRemainingTime(int64_t seconds);
  // Adds a step to the right of the others. A fourth one waits outside of the screen.
  RollingOfferMilestoneView& AddMilestone(int32_t number);
  void Center(int32_t milestones);               // if there are fewer than three
  void RemoveFirst(std::function<void()> then);  // the others move up
  void SetLoading(bool isLoading);

 protected:
  void Update() override { Updated(); }

 private:
  static float PlaceOf(size_t column);

  core::Ref<Text> _heading;
  core::Ref<DateCountdown> _countdown;
  core::Ref<RectTransform> _columns;
  core::Ref<PurchaseLoadingModal> _loading;
  std::vector<core::Ref<RollingOfferMilestoneView>> _milestones;
};

// A chain of packs that are taken one after the other. The popup buys them by itself, and shows the next step
// once the player has seen the rewards of the last one. It stays usable if the offer expires meanwhile.
class RollingOfferPopupViewController : public PopupViewController<RollingOfferPopupView> {
 public:
  RollingOfferPopupViewController(const Services& services, std::shared_ptr<metagame::RollingOffer> offer,
                                  std::shared_ptr<IWalletViewController> wallet, std::string location);
  void Destroy() override;

 protected:
  void Present() override;

 private:
  int32_t Count() const { return _offer->PurchaseLimit(); }
  void AddMilestone(int32_t index);
  void Explain(int32_t index, const std::string& id);  // `id`: one of the step's rewards
  void Press(int32_t index);
  void Buy();
  void Advance();        // called when the player has taken the current step
  void ReportCurrent();  // the current step is now available
  void OnUpdate();
  void ShowLoading() { TView().SetLoading(true); }
  void HideLoading() {  // no-op if the player has closed the popup meanwhile
    if (View()) TView().SetLoading(false);
  }
  void Resync();

  const Services _services;
  const std::shared_ptr<metagame::RollingOffer> _offer;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::string _location;
  const std::shared_ptr<RollingOfferAssetsFactory> _assets;
  const std::shared_ptr<OfferDetails> _details;
  const RollingOfferAudioCollection _sounds;
  std::map<int32_t, core::Ref<RollingOfferMilestoneView>> _milestones;  // the visible ones
  std::vector<core::Connection> _customizing;
  std::shared_ptr<BasicPurchaseHandler> _purchase;  // null unless a step is being bought
  core::Connection _buying;
  std::string _impressionId;  // of the current step
  int32_t _current = 0;
  bool _isAdvancing = false, _isShown = false;
  MusicState _musicBefore = MusicState::None;
};

// The offer's look must have been downloaded.
std::shared_ptr<RollingOfferPopupViewController> CreateRollingOfferViewController(
    const Services& services, std::shared_ptr<metagame::RollingOffer> offer,
    std::shared_ptr<IWalletViewController> wallet, std::string location);

// For statistics.
analytics::OfferSummary SummaryOf(const Services& services, const metagame::RollingOffer& offer);

}  // namespace ui
