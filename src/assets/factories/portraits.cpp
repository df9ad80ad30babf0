#include "assets/factories/portraits.h"

#include "assets/characters/look.h"
#include "ui/art/portrait.h"

namespace assets {

void ProvidePortraits() {
  using ui::art::Haircut;
  static constexpr std::pair<HairStyle, Haircut> cuts[] = {{HairStyle::Tail, Haircut::Tail},
                                                           {HairStyle::Quiff, Haircut::Quiff},
                                                           {HairStyle::Curls, Haircut::Curls},
                                                           {HairStyle::Short, Haircut::Short},
                                                           {HairStyle::Bun, Haircut::Bun}};
  const auto paint = [](std::string_view name) {
    const render::Paint& paint = PaintNamed(name);
    return ui::art::Portrait::Paint{paint.lit, paint.shade, paint.line};
  };
  for (const std::string& name : Look::Names()) {
    const Look& look = Look::Named(name);
    ui::art::Portrait portrait{paint(look.Skin), paint(look.Hair), paint(look.Shirt), {}, {}};
    if (!look.Band.empty()) portrait.Band = paint(look.Band);
    portrait.Cut = std::ranges::find(cuts, look.Style, &std::pair<HairStyle, Haircut>::first)->second;
    ui::art::ProvidePortrait(name, portrait);
  }
}

}  // namespace assets
