#pragma once

#include "assets/factories/asset_promise.h"
#include "metagame/model/rewards/pack_reward.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace metagame {
class ItemConfigCollection;
struct Offer;
}  // namespace metagame

namespace ui {

struct OfferAssets;

// One reward of an offer, as shown in its cell.
struct OfferCell {
  enum class Model : uint8_t { None, Character, Racket, Cards };  // replaces the picture

  std::string Id;  // what InfoClicked passes; empty: there is no info button
  assets::SpritePromise Sprite;
  std::optional<DualCharacterForms> Forms;  // only for champions with two forms
  LocalizedString Text;
  Model LiveModel = Model::None;
  std::string Character;  // the champion to show; Id is their outfit
  // Champions are pictured on their own colours. Other cards have a border in the colour of their rarity.
  std::optional<Fill> Ground;
  std::optional<core::Color> Border;
  bool IsLegendary = false;
};

// How many kinds of things a reward holds.
struct ContentSummary {
  // `Others` counts other cards, coins and gems, and adds three for each kind of booster or ticket.
  int32_t Skins = 0, Bags = 0, Strings = 0, Others = 0;

  ContentSummary(const metagame::PackReward& reward, const metagame::ItemConfigCollection& items);
  // Returns the one thing that an offer is about, if there is room to show it as a model beside the others.
  OfferCell::Model Featured(bool isHalf) const;
};

// Lists everything that an offer contains: the featured thing first, then coins, gems, bags by price, and the
// rest. In rolling offers, bags can only be looked into in the offer's own popup.
std::vector<OfferCell> OfferContents(const Services& services, const metagame::Offer& offer, bool isHalf,
                                     bool isInChainPopup = false);

// Cells side by side, or one below the other in a high area. Many cells are arranged in two lines.
class OfferContentsView : public core::Behaviour {
 public:
  static OfferContentsView& Create(theme::Parent parent);

  core::Event<const std::string&> InfoClicked;  // passes the cell's Id

  void Setup(const Services& services, const std::vector<OfferCell>& cells);
  void Customize(const OfferAssets& assets);

 private:
  void Add(const Services& services, const OfferCell& cell, const core::Rect& place);

  void ShowCharacter(const Services& services, const OfferCell& cell, theme::Parent panel,
                     core::Vector2 size);

  std::shared_ptr<DualCharacterDrive> _forms;  // makes all champions of an offer change their form together
  std::vector<core::Ref<Text>> _texts;
  std::vector<core::Ref<Image>> _infoIcons;
  std::vector<core::Connection> _clicks;
  core::Color _textColor = core::Color::White;
};

}  // namespace ui
