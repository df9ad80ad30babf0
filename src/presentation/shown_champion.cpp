#include "presentation/shown_champion.h"

#include "assets/characters/look.h"

namespace presentation {

ShownChampion ShownChampion::OfLook(const std::string& look) {
  const render::Paint& shirt = assets::PaintNamed(assets::Look::Named(look).Shirt);
  return {look, "portrait_" + look, {shirt.lit, shirt.shade}};
}

}  // namespace presentation
