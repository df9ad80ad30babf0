#include "ui/screens/endmatch/reward_card.h"

#include "engine/core/scene_object.h"

namespace ui {

RewardCard& RewardCard::Create(theme::Parent parent, std::string name, std::string_view icon,
                               const theme::Tone& tone) {
  const theme::GoodsFrame goods = theme::CreateGoods(parent, icon, "", tone);
  goods.frame.GetObject().name = std::move(name);
  goods.frame.takesTouches = false;
  theme::Pin(goods.picture, {0.5f, 1}, {0, -126}, {150, 150});
  goods.strip.GetRect().SetOffsets({6, 6}, {-6, 83});
  goods.strip.surface.Round(0, 26);
  auto& card = goods.frame.GetObject().Add<RewardCard>();
  card._icon = &goods.picture;
  card._foot = &goods.name;
  card._amount = &theme::CreateText(goods.frame, "", theme::Caption(tone, 68));
  card._amount->GetObject().name = "amount";
  theme::Pin(*card._amount, {0.5f, 0}, {0, 132}, {300, 84});
  return card;
}

void RewardCard::SetTone(const theme::Tone& tone) {
  GetObject().Get<Image>()->surface = theme::CardSurface(tone);
  _amount->look.outlineColor = tone.line;
  _amount->look.shadowColor = tone.line.WithAlpha(0.75f);
}

void RewardCard::HideFoot() { _foot->GetTransform().Parent()->GetObject().SetActive(false); }

}  // namespace ui
