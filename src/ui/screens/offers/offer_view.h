#pragma once

#include "configuration/shop_settings.h"
#include "metagame/model/shop/buy_info.h"
#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace metagame {
struct BagSummary;
}

namespace ui {

class BuyButtonView;
class DateCountdown;
class FxActionPlayer;
class OfferContentsView;
class PurchaseLoadingModal;
struct OfferAssets;

// The star on an offer's corner that tells how much the offer is worth. Hidden unless that exceeds the price.
class OfferValueView : public core::Behaviour {
 public:
  static OfferValueView& Create(theme::Parent parent, float scale);

  // `value` is the offer's worth, as a multiple of its price.
  void SetDiscount(configuration::DiscountType type, float value);
  void Customize(const OfferAssets& assets);

 private:
  void Show(bool shown, std::string_view numberKey, const core::Token& number,
            std::string_view descriptionKey);

  core::Ref<Image> _background;
  core::Ref<Text> _value, _description;
};

// The total of what an offer's bags are guaranteed to contain.
class OfferDetailView : public core::Behaviour {
 public:
  static OfferDetailView& Create(theme::Parent parent);

  void Setup(const metagame::BagSummary& summary, bool showCompact);
};

// An offer's name, contents and price. The view shows what it is given, and doesn't access the offer itself.
class OfferView : public RegularView {
 public:
  enum class Layout : uint8_t { Whole, Half, Popup };  // across a section, in half of it, or as a popup
  static constexpr core::Vector2 Size{1013, 600}, HalfSize{494, 640}, PopupSize{1013, 752};
  static OfferView& Create(Layout layout);

  core::Event<> Clicked;
  core::Event<const std::string&> InfoClicked;  // passes the id of one of the contents
  core::Event<> Updated;                        // each frame, until StopUpdates

  OfferContentsView& Contents() const { return *_contents; }
  void Revamp();  // the newer arrangement: centred names, the price on the left
  void SetHeading(const LocalizedString& heading);  // only for popups: sections have their own
  void SetTitle(const LocalizedString& title);
  void SetDescription(const LocalizedString& description);
  void SetInfo(const LocalizedString& info);  // below the contents; call it before these are set up
  void SetFootnote(const LocalizedString& footnote);
  void SetNote(const LocalizedString& note);  // at the upper edge
  void SetPrice(const metagame::BuyInfo& price, std::string_view iapPrice, std::shared_ptr<Sprite> token);
  void SetDiscount(configuration::DiscountType type, float value) { _value->SetDiscount(type, value); }
  void SetRemainingTime(int64_t seconds);
  void SetSoldOut(bool isSoldOut);
  void ShowDetails(const metagame::BagSummary& summary);  // replaces the description
  void Customize(const OfferAssets& assets);
  void StopUpdates() { _isStopped = true; }

  void ShowLoadingPurchase();
  void HideLoadingPurchase();
  void TransitionEnter();
  void StopTransition();

 protected:
  void Update() override;

 private:
  void Build(Layout layout);
  void BuildHeading();
  void ShowBackground(const std::string& picture, bool isCropped);
  void ShowLogo(const OfferAssets& assets);

  Layout _layout = Layout::Whole;
  core::Ref<Image> _border, _background, _backgroundPicture, _logo, _pattern, _theme, _heading;
  core::Ref<Text> _title, _description, _footnote, _info, _headingTitle;
  core::Ref<OfferContentsView> _contents;
  core::Ref<BuyButtonView> _price;
  core::Ref<OfferValueView> _value;
  core::Ref<OfferDetailView> _details;
  core::Ref<DateCountdown> _remainingTime;
  core::Ref<core::SceneObject> _soldOut;
  core::Ref<PurchaseLoadingModal> _loading;
  core::Ref<FxActionPlayer> _transitionEnter;
  bool _isStopped = false;
};

}  // namespace ui
