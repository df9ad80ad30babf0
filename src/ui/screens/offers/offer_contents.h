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

// One reward of an offer, as its cell shows it.
struct OfferCell {
  enum class Model : uint8_t { None, Character, Racket, Cards };  // in place of the picture

  std::string Id;  // of what is shown when somebody wants to know more; empty: nothing
  assets::SpritePromise Sprite;
  std::optional<DualCharacterForms> Forms;  // of a champion who has two
  LocalizedString Text;
  Model Living = Model::None;
  std::string Character;  // who lives there; his outfit is the cell's id
};

// How many kinds of things a reward holds.
struct ContentSummary {
  int32_t Skins = 0, Bags = 0, Strings = 0, Others = 0;  // the last: other cards, coins, gems

  ContentSummary(const metagame::PackReward& reward, const metagame::ItemConfigCollection& items);
  // The one thing that an offer is about, and that has room to live beside the others.
  OfferCell::Model Featured(bool isHalf) const;
};

// All that an offer gives: the featured thing first, then coins, gems, bags by their price, and the rest. Steps of
// a chain say what their bags may hold only in the chain's own popup.
std::vector<OfferCell> OfferContents(const Services& services, const metagame::Offer& offer, bool isHalf,
                                     bool isInChainPopup = false);

// Cells side by side, or one below the other where it is high; in two lines when there are many.
class OfferContentsView : public core::Behaviour {
 public:
  static OfferContentsView& Create(theme::Parent parent);

  core::Event<const std::string&> InfoClicked;  // what a cell shows

  void Setup(const Services& services, const std::vector<OfferCell>& cells);
  void Customize(const OfferAssets& assets);

 private:
  void Add(const Services& services, const OfferCell& cell, const core::Rect& place);

  void ShowCharacter(const Services& services, const OfferCell& cell, theme::Parent panel,
                     core::Vector2 size);

  std::shared_ptr<DualCharacterDrive> _forms;  // all of one offer change together
  std::vector<core::Ref<Text>> _texts;
  std::vector<core::Ref<Image>> _infoIcons;
  std::vector<core::Connection> _clicks;
  core::Color _textColor = core::Color::White;
};

}  // namespace ui
