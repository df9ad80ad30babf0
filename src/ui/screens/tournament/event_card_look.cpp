/*
 * Dresses a tournament's card in the list of events. DressTournamentCard reads the appearance from
 * the event's metadata and loads the assets it names. Once they arrive, it sets the name and
 * gradient and lets AddPicture fill the card's picture area with background, champion and logo.
 * Until then, and if the assets come back null, the card keeps what it had.
 */
#include "ui/screens/tournament/event_card_look.h"

#include "assets/characters/look.h"
#include "metagame/model/leagues/tournament_appearance.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/events/event_card.h"
#include "ui/screens/tournament/tournament_assets.h"

namespace ui {

static void AddPicture(RectTransform& room, const Services& services, const TournamentAssets& look,
                       bool isUpcoming) {
  // Clears the room first, so dressing the same card again doesn't stack pictures.
  for (core::Transform& old : room.Children()) old.GetObject().Destroy();
  if (!look.BackgroundImage.empty()) {
    Image& ground = theme::CreateIcon(room, look.BackgroundImage);
    ground.GetRect().Fill();
    ground.color.a = look.BackgroundAlphaEventListCard;
  }
  const auto place = [&](auto& widget, const TournamentAssets::Area& usual,
                         const std::optional<TournamentAssets::Area>& upcoming) {
    // The upcoming area counts only if the event is upcoming and the look defines one. Otherwise
    // the usual area serves.
    const auto& [x, y, width, height] = isUpcoming && upcoming ? *upcoming : usual;
    theme::Place(widget, {x, y}, {width, height});
  };
  const core::Color color = core::Color::White.WithAlpha(look.CharacterAlphaEventListCard);
  if (const std::string& picture = look.Character.CharacterImage; !picture.empty()) {
    Image& character = theme::CreateIcon(room, picture);
    place(character, look.CharacterEventListCard, look.CharacterUpcomingEventListCard);
    character.color = color;
  } else {
    auto& champion = CharacterPicture::Create(room, {}, CharacterPicture::Bust);
    place(champion, look.CharacterEventListCard, look.CharacterUpcomingEventListCard);
    champion.Setup(ChampionOf(services, look, TournamentPlace::NoOverride).OnPoster());
    champion.SetColor(color);
  }
  const std::string& own = look.Logo.LogoImage;
  // The small logo stands in if the look has no logo image of its own, and only then is it tilted
  // below.
  Image& logo = theme::CreateIcon(room, own.empty() ? look.SmallLogoImage : own);
  place(logo, look.LogoEventListCard, look.LogoUpcomingEventListCard);
  if (own.empty()) logo.GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, -8}));
}

void DressTournamentCard(EventCardView& card, const HubContext& hub, const metagame::EventItem& event) {
  const auto tournament = metagame::TournamentAppearance::Read(event.Metadata);
  // The callback holds a reference to the card, so the card owns the connection. Services, name
  // and the upcoming flag are captured by value, because `tournament` is gone by the time a later
  // callback runs.
  card.Own(LoadTournamentAssets(hub.Services, tournament.CustomizationAsset)
               ->ApplyToCallback([&card, services = hub.Services, isUpcoming = event.Upcoming(),
                                  name = Localizer::Localize(tournament.NameKey)](const auto& look) {
                 if (!look) return;
                 card.SetLook(name, Fill::Of(look->BackgroundGradient));
                 AddPicture(card.Picture(), services, *look, isUpcoming);
               }));
}

}  // namespace ui
