#pragma once

#include "metagame/model/events/gacha.h"
#include "ui/cards/reward_cards.h"
#include "ui/framework/client_services.h"

namespace core {
class Tween;
}

namespace ui {

// Returns the colours of a tier of prizes, from 1 to 3.
const theme::Tone& GachaTierTone(int32_t tier);

// A prize of the academy on the colour of its tier, or the arrow that leads to the next tier.
class GachaPrizeCardView : public core::Behaviour {
 public:
  // The id of prizes such as "any string": only the draw decides which one the player gets.
  static constexpr std::string_view OpenId = "00000000-0000-0000-0000-000000000000";
  static bool CanPresent(metagame::GachaPrizeType prizeType);

  static GachaPrizeCardView& Create(theme::Parent parent, core::Vector2 size);

  void WithPrize(const Services& services, const metagame::GachaPrize& prize);  // must pass CanPresent
  void AsPromotion(int32_t tier);
  const std::optional<metagame::GachaPrize>& PresentedPrize() const { return _prize; }  // none: an arrow

  core::Tween& GetPromotionTween(float duration) { return MoveArrow(1, duration); }  // the arrow rises
  core::Tween& GetDemotionTween(float duration) { return MoveArrow(0, duration); }
  core::Tween& GetRotationOutTween(float duration);  // turns the card until only its edge shows
  core::Tween& GetRotationInTween(float duration);

 private:
  core::Tween& MoveArrow(float to, float duration);

  core::Ref<Image> _face, _arrow, _strip, _corner;
  core::Ref<RewardSpriteView> _picture;
  core::Ref<Text> _title;
  std::optional<metagame::GachaPrize> _prize;
};

// Returns a picture of tickets: a larger `amount`, from 0 to 2, shows more of them.
std::shared_ptr<Sprite> TicketSprite(int32_t amount, std::string_view color = {});  // `color`: "orange_"

}  // namespace ui
