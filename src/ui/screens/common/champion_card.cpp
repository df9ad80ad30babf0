/*
 * Lays out a champion's page and keeps the model framed when the page changes size. Create nests a
 * portrait in a card, puts the filmed character into it and hands back references to all three, so
 * that callers can add further parts. Fit runs once at creation and again whenever the portrait is
 * resized.
 */
#include "ui/screens/common/champion_card.h"

#include "assets/factories/item_assets.h"
#include "engine/ui/layout.h"
#include "ui/cards/card_widgets.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

Fill ChampionFill(const assets::CharacterItemAsset& champion) {
  return champion.IsLegendary ? LegendFill : Fill::Of(champion.Color, 45);
}

Surface ChampionCard::Ground(const Fill& color) {
  Fill ground = color;
  for (Fill::Stop& stop : ground.stops) stop.color = core::Lerp(stop.color, theme::Night, 0.4f);
  return Surface(ground);
}

// Keeps the champion's face above the plate with the name, and the racket below the widgets in the corners,
// however low the portrait is. The picture is centred on the champion's eyes.
static void Fit(CharacterPicture& character, const Image& portrait) {
  // With a height of 760, 484 stay free, and 484 / 0.58 is cut to 700 units per metre. The eyes
  // then sit at 158 + 161 + 39 = 358, and the picture shows 0.51 m above and below them. At 340
  // the lower bound of 200 applies, and the cap at half the height keeps the inset from going
  // negative.
  constexpr float name = 158, corners = 118, eyes = 1.49f, toChin = 0.23f, toRacket = 0.35f;  // from the eyes
  const float height = portrait.GetRect().Size().y, free = height - name - corners;
  const float metre = std::clamp(free / (toChin + toRacket), 200.f, 700.f);
  const float at = std::min(name + toChin * metre + (free - (toChin + toRacket) * metre) / 2, height / 2);
  theme::RectOf(character).Fill(0, 0, 0, height - 2 * at);
  character.SetFraming({eyes - at / metre, eyes + at / metre});
}

ChampionCard ChampionCard::Create(RectTransform& content) {
  constexpr float width = 919, border = 8, height = 760;
  RectTransform& room = RectTransform::Create("Room", &content);
  room.Fill();
  room.GetObject().Add<Column>(StackStyle{.padding = {0, 40, 0, 16}, .align = 0});

  Surface light = theme::Panel;
  Image& card = theme::CreatePanel(room, {}, light.Round(52).Border(border));
  card.GetObject().name = "Card";
  card.GetRect().SetHints({.preferred = {width, -1}, .shrinksFirst = true});
  card.GetObject().Add<Column>(
      StackStyle{.spacing = 22, .padding = {border, 40, border, border}, .stretch = true});

  Image& portrait = theme::CreatePanel(card, {width, height}, Surface().Round(46, 0));
  portrait.GetObject().name = "Portrait";
  portrait.GetRect().SetHints({.least = {-1, 340}, .shrinksFirst = true});
  Image& glow = theme::CreateIcon(portrait, "glow");
  glow.GetRect().Fill(40, 0, 40, 0);
  glow.color = core::Color::White.WithAlpha(0.7f);

  auto& character = CharacterPicture::Create(portrait, {width - 2 * border, height}, {});
  // The handler covers later size changes, so Fit is also called directly for the first framing.
  character.Own(portrait.GetRect().Resized.Add([&character, &portrait] { Fit(character, portrait); }));
  Fit(character, portrait);
  return {card, portrait, character};
}

}  // namespace ui
