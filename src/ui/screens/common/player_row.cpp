/*
 * Builds a player's row once and then fits it to whichever player it is given. Setup lays the
 * parts out from both edges: place and picture push a left margin inwards, change and score a
 * right one, and the name with its details gets the room between. It sets visibility, colours and
 * positions anew on each call, so a reused row keeps nothing of the previous player. Pictures may
 * arrive later, and a cancel source separates the loads of one player from those of the next.
 */
#include "ui/screens/common/player_row.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "foundation/values/stable_hash.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/metagame_player_config.h"
#include "metagame/player/metagame_picture_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/player_title.h"

namespace ui {

using theme::Tone;

PlayerPictureView& PlayerPictureView::Create(theme::Parent parent, float size) {
  return theme::CreatePortrait(parent, "avatar", size).GetObject().Add<PlayerPictureView>();
}

// The same name gets the same face each time: a hash of 83 gives 83 % 40 = 3, so "avatar_3". The
// numbers run from 0 to 39, and an empty name gets the plain "avatar".
static std::shared_ptr<Sprite> FaceFor(std::string_view name) {
  constexpr size_t faces = 40;
  return Sprites::Find(
      name.empty() ? "avatar" : "avatar_" + std::to_string(uint32_t(foundation::StableHash(name)) % faces));
}

void PlayerPictureView::Setup(const Services& services, const std::string& pictureUrl, int32_t vipTier,
                              std::string_view championId, std::string_view name) {
  Image& frame = *GetObject().Get<Image>();
  frame.surface.fill = Tone::Common.Fill();
  _loading.Cancel();  // the previous player's picture
  // A new source is needed, as the tokens of the old one stay cancelled and would stop this
  // player's loads too.
  _loading = core::CancelSource();
  LoadVipVisuals(services, vipTier)
      .Then(this, [&frame, token = _loading.Token()](const VipVisualsTask& loaded) {
        // LoadVipVisuals takes no token, so a late result for an earlier player is turned away
        // here.
        const VipVisuals* const visuals = FindVisuals(loaded);
        if (visuals && !token.IsCancelled()) frame.surface.fill = Fill::Of(visuals->PortraitBorder);
      });
  const auto& settings = services->Configs ? services->Configs->PlayerConfig : nullptr;
  const metagame::MetagamePictureClient client(services->Caches->PictureCache,
                                               settings ? settings->PictureAccessToken : "", FaceFor(name));
  frame.sprite = client.GetCachedPictureOrPlaceholder(pictureUrl);
  if (pictureUrl.empty() && !championId.empty())
    frame.sprite = services->ItemAssets->GetCharacterCardSprite(championId);
  // Getting the placeholder back means that the picture isn't cached yet. Only then is it fetched,
  // and if that fails, the placeholder stays.
  if (pictureUrl.empty() || frame.sprite != client.GetPlaceholderPicture()) return;
  client.GetPicture(pictureUrl, 10, _loading.Token()).Then(this, [this](const auto& picture) {
    if (picture.HasSucceeded()) GetObject().Get<Image>()->sprite = picture.Get();
  });
}

void PlayerPictureView::SetupPlayer(const Services& services) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const metagame::PlayerProfile& player = caches.PlayerCache->Profile();
  // The active deck is asked for only if there are decks. Without one, the champion stays empty
  // and the face chosen by name is used.
  const bool hasDecks = !caches.PlayerInventoryCache->GetDecks().empty();
  Setup(services, player.ProviderUserPicUrl, player.VIPTier,
        hasDecks ? caches.PlayerInventoryCache->ActiveDeck().CharacterItemId() : "", player.Name);
}

PlayerRowView& PlayerRowView::Create(theme::Parent parent) {
  Image& ground = theme::CreatePanel(parent, {997, Height}, theme::Row);
  ground.GetObject().name = "PlayerRowView";
  ground.GetRect().SetHints({.preferred = {-1, Height}, .flexible = {1, -1}});
  ground.GetObject().Add<AnimatedButton>();
  Parts parts;
  parts.place = &theme::CreatePanel(ground, {}, Surface(Tone::Blue.Fill(), 18));
  // Touches on this part should reach the button of the whole row. The same goes for the picture
  // and the change.
  parts.place->takesTouches = false;
  theme::CreateText(*parts.place, "").GetRect().Fill(6, 0, 6, 0);
  parts.picture = &PlayerPictureView::Create(ground, 80);
  parts.picture->GetObject().Get<Image>()->takesTouches = false;
  parts.name = &PlayerNameWithBadgeView::Create(ground, theme::Strong(theme::Ink, 42));
  parts.details = &theme::CreateText(ground, "", theme::Plain(theme::Ink, 30).At(Align::Left));
  parts.score = &theme::CreateText(ground, "", theme::Strong(theme::Ink, 52).At(Align::Right));
  parts.change = &theme::CreatePanel(ground, {}, Surface(theme::Night.WithAlpha(0.14f), 100));
  parts.change->takesTouches = false;
  theme::CreateText(*parts.change, "", theme::Strong(theme::Ink, 38)).GetRect().Fill(10, 0, 10, 0);
  RectTransform& buttons = RectTransform::Create("Buttons", &ground.GetTransform());
  buttons.GetObject().Add<Row>(StackStyle{.spacing = 12, .align = 1});
  buttons.FitContent(true, false);
  buttons.SetAnchors({1, 0}, {1, 1});
  buttons.SetPivot({1, 0.5f});
  buttons.SetOffset({-14, 5});  // centres the buttons' faces, which have an edge below them
  parts.buttons = &buttons;
  // Awake looks up the AnimatedButton on this object, so the button has to be added before this.
  auto& row = ground.GetObject().Add<PlayerRowView>();
  row._parts = std::move(parts);
  return row;
}

void PlayerRowView::Awake() { GetObject().Get<AnimatedButton>()->Clicked.Add<&PlayerRowView::Clicked>(this); }

void PlayerRowView::SetButtonsApart() {
  Row& row = *_parts.buttons->GetObject().Get<Row>();
  StackStyle style = row.Style();
  style.spacing = 40;
  row.SetStyle(style);
}

// The copied references still point to the parts of the row that was cloned. A reference added to
// Parts must be listed here too, or the clone would write into the original row.
void PlayerRowView::OnCloned(const core::Copies& copies) {
  const auto follow = [&](auto&... parts) { (copies.Follow(parts), ...); };
  Parts& p = _parts;
  follow(p.place, p.change, p.picture, p.name, p.details, p.score, p.buttons);
}

// Expects a place of 1 or more, as place - 1 is the index. Setup asks only for such places.
static const Tone& ToneOfPlace(int32_t place) {
  static constexpr std::array best{&Tone::Gold, &Tone::Silver, &Tone::Bronze};
  return place <= int32_t(best.size()) ? *best[size_t(place - 1)] : Tone::Blue;
}

void PlayerRowView::Setup(const Services& services, const PlayerRowInfo& player) {
  const core::Color ink = player.IsPlayer ? theme::GoldInk : theme::Ink;
  GetObject().Get<Image>()->surface = player.IsPlayer ? theme::OwnRow : theme::Row;
  float left = 12;
  // Puts a part at the left margin and moves the margin past it. For place 3, the badge is centred
  // at 12 + 43 = 55 and the margin becomes 118; the picture is then centred at 158 and the margin
  // becomes 218. Without a place, the picture itself starts at 12.
  const auto place = [&](core::Behaviour& part, core::Vector2 size) {
    theme::Pin(part, {0, 0.5f}, {left + size.x / 2, 0}, size);
    left += size.x + 20;
  };
  _parts.place->GetObject().SetActive(player.Place > 0);
  if (player.Place > 0) {
    place(*_parts.place, {player.Place < 1000 ? 86.f : 150.f, 76});
    const Tone& tone = ToneOfPlace(player.Place);
    const bool isPale = player.IsPlayer && player.Place > 3;  // to suit the player's golden row
    _parts.place->surface.fill = isPale ? Fill(core::Color::White, theme::PaleGold) : tone.Fill();
    Text& number = theme::CaptionOf(*_parts.place);
    theme::Dress(number, isPale ? theme::Strong(ink, 44) : theme::Caption(tone, 44));
    number.SetText(std::to_string(player.Place));
  }
  place(*_parts.picture, {80, 80});
  if (player.IsPlayer)
    _parts.picture->SetupPlayer(services);
  else
    _parts.picture->Setup(services, player.PictureUrl, player.VipTier, {}, player.Name);

  float right = 24 + player.Room;
  const bool hasChange = !player.Change.empty();
  _parts.change->GetObject().SetActive(hasChange);
  if (hasChange) {
    theme::Pin(*_parts.change, {1, 0.5f}, {-95, 0}, {140, 60});
    Text& change = theme::CaptionOf(*_parts.change);
    theme::Dress(change, theme::Strong(ink, 38));
    change.SetText(player.Change);
    // The change reaches from 25 to 165 units off the right edge, so the score starts beyond it.
    // This replaces the margin that was made from Room.
    right = 190;
  }
  const float scoreWidth = player.Score.empty() ? 0 : 230;
  theme::Dress(*_parts.score, theme::Strong(ink, 52).At(Align::Right));
  _parts.score->SetText(player.Score);
  theme::Pin(*_parts.score, {1, 0.5f}, {-right - scoreWidth / 2, 0}, {scoreWidth, 70});

  const bool hasDetails = !player.Details.Text.empty();
  theme::Lettering lettering = theme::Strong(ink, 42).At(Align::Left);
  lettering.style.leastScale = 0.55f;  // players choose wide names
  _parts.name->SetLettering(lettering);
  _parts.name->Setup(player.Name, LoadVipVisuals(services, player.VipTier));
  RectTransform& name = theme::RectOf(*_parts.name);
  // The name was created to fit its content, which would work against the margins set next.
  name.FitContent(false, false);
  // With a score but no change or Room, the right margin is 24 + 230 + 10 = 264. Details take the
  // band from 8 to 46 units above the bottom, and the name moves up by 36 for them.
  name.Fill(left + 6, hasDetails ? 36 : 0, right + scoreWidth + 10, 0);
  theme::Dress(*_parts.details, theme::Plain(player.DetailsColor.value_or(ink), 30).At(Align::Left));
  Localizer::ApplyLocalization(_parts.details.Get(), player.Details);
  _parts.details->GetRect().Fill(left + 6, 8, right + scoreWidth + 10, Height - 46);
}

}  // namespace ui
