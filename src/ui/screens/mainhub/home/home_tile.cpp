/*
 * Builds a home tile and changes what it displays. Create makes the panel, picture and caption
 * strip but leaves picture and caption empty, so the caller has to follow up with Show. SetCaption
 * alone changes the text and keeps picture and color.
 */
#include "ui/screens/mainhub/home/home_tile.h"

#include "ui/kit/localization/localizer.h"

namespace ui {

HomeTile& HomeTile::Create(RectTransform& place, std::string name) {
  Image& ground = theme::CreatePanel(place, {}, theme::DarkPanel);
  ground.GetObject().name = std::move(name);
  ground.GetRect().Fill();
  auto& tile = ground.GetObject().Add<HomeTile>();
  tile._picture = &theme::Pin(theme::CreateIcon(ground, ""), {0.5f, 1}, {0, -74}, {124, 124});
  Image& strip = theme::CreatePanel(ground, {}, Surface(theme::Night.WithAlpha(0.75f), 27));
  // The strip covers the foot of the tile. Without this, it would take the touches meant for the
  // button beneath it.
  strip.takesTouches = false;
  strip.GetRect().SetAnchors({0, 0}, {1, 0});
  // Stretches over the full width and reaches 54 up from the lower edge.
  strip.GetRect().SetOffsets({0, 0}, {0, 54});
  tile._caption = &theme::CreateText(strip, "", theme::Strong(core::Color::White, 30));
  tile._caption->GetRect().Fill(8, 0, 8, 0);
  return tile;
}

void HomeTile::Show(std::shared_ptr<Sprite> picture, const LocalizedString& caption, core::Color color) {
  _picture->sprite = std::move(picture);
  _caption->look.fill = color;
  SetCaption(caption);
}

void HomeTile::SetCaption(const LocalizedString& caption) {
  Localizer::ApplyLocalization(_caption.Get(), caption);
}

}  // namespace ui
