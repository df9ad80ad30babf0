/*
 * Translates each named look into a portrait for the interface, using two tables for hair and face
 * details, and provides it under the look's bare name.
 */
#include "assets/factories/portraits.h"

#include "assets/characters/look.h"
#include "ui/art/portrait.h"

namespace assets {

void ProvidePortraits() {
  using ui::art::Haircut;
  // Each hair style that a named look uses needs a row, because the search below reads its result
  // without checking for the end.
  static constexpr std::pair<HairStyle, Haircut> cuts[] = {
      {HairStyle::Tail, Haircut::Tail},   {HairStyle::Quiff, Haircut::Quiff},
      {HairStyle::Curls, Haircut::Curls}, {HairStyle::Short, Haircut::Short},
      {HairStyle::Bun, Haircut::Bun},     {HairStyle::Bob, Haircut::Bob},
      {HairStyle::Afro, Haircut::Afro}};
  // Pairs each detail with the flag it sets, so one loop can fill them all. A detail without a row
  // doesn't reach the portrait.
  static constexpr std::pair<FaceDetail, bool ui::art::Portrait::*> details[] = {
      {FaceDetail::Beard, &ui::art::Portrait::Beard},
      {FaceDetail::Stubble, &ui::art::Portrait::Stubble},
      {FaceDetail::Goatee, &ui::art::Portrait::Goatee},
      {FaceDetail::Moustache, &ui::art::Portrait::Moustache},
      {FaceDetail::Glasses, &ui::art::Portrait::Glasses},
      {FaceDetail::Freckles, &ui::art::Portrait::Freckles},
      {FaceDetail::Earrings, &ui::art::Portrait::Earrings},
      {FaceDetail::Lashes, &ui::art::Portrait::Lashes}};
  const auto paint = [](std::string_view name) {
    const render::Paint& paint = PaintNamed(name);
    return ui::art::Portrait::Paint{paint.lit, paint.shade, paint.line};
  };
  for (const std::string& name : Look::Names()) {
    const Look& look = Look::Named(name);
    ui::art::Portrait portrait{paint(look.Skin), paint(look.Hair), paint(look.Shirt), {}, {}};
    // With an empty name the portrait keeps its default band, and no paint is looked up.
    if (!look.Band.empty()) portrait.Band = paint(look.Band);
    portrait.Cut = std::ranges::find(cuts, look.Style, &std::pair<HairStyle, Haircut>::first)->second;
    // Eyes take just the lit tone, unlike the parts above, which take three.
    portrait.Eyes = PaintNamed(look.Eyes).lit;
    for (const auto& [detail, has] : details) portrait.*has = look.Has(detail);
    ui::art::ProvidePortrait(name, portrait);
  }
}

}  // namespace assets
