#include "ui/screens/lineup/compare_player_popup.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/items/item_level.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/cards/build_deck.h"
#include "ui/cards/card_widgets.h"
#include "ui/cards/compare_views.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/player_row.h"

namespace ui {

using metagame::ItemType;
using theme::Tone;

namespace {

constexpr core::Vector2 kHalf{466, 520}, kChampion{240, 321}, kTaken{118, 158};

}  // namespace

ComparePlayerView& ComparePlayerView::Create() {
  auto& view = PopupView::Create<ComparePlayerView>("ComparePlayerView", "compare_players_title");
  view.Panel().GetObject().Get<Column>()->SetStyle(
      {.spacing = 24, .padding = {22, 40, 22, HeaderHeight + 32}});
  return view;
}

void ComparePlayerView::Setup(const Services& services, const PlayerComparison& comparison) {
  AddScore(comparison);
  RectTransform& row = RectTransform::Create("Players", &Panel());
  row.GetObject().Add<Row>(StackStyle{.spacing = 24});
  AddPlayer(row, services, comparison.Player, comparison.Opponent, comparison.HasWon == true);
  _opponentsPicture =
      &AddPlayer(row, services, comparison.Opponent, comparison.Player, comparison.HasWon == false);

  const ItemAttributeData::Config& config = services->Configs->AttributesConfig;
  const auto attributes = [&](const ComparedPlayer& player) {
    return GetDeckAttributes(*player.Deck, config, metagame::AttributeSelect::Regular);
  };
  auto& stats = PanelCompareStatsView::Create(Panel());
  stats.GetObject().Get<Image>()->surface = AttributePanel;
  stats.SetupDeckPower(comparison.Player.Deck->GetDeckPower(*config),
                       comparison.Opponent.Deck->GetDeckPower(*config));
  stats.SetupAttributes(attributes(comparison.Player), attributes(comparison.Opponent),
                        services->Caches->PlayerCache->SlowdownFactor());
  stats.SetupTooltips(GetTransform());
}

void ComparePlayerView::AddScore(const PlayerComparison& comparison) {
  if (comparison.HasWon) SetTitle(Localizer::Localize(*comparison.HasWon ? "victory_label" : "defeat_label"));
  if (!comparison.Score && !comparison.HasTournamentCap) return;
  RectTransform& row = RectTransform::Create("Score", &Panel());
  row.GetObject().Add<Row>(StackStyle{.spacing = 24});
  if (const auto& score = comparison.Score) {
    Image& pill = theme::CreatePill(row, "", comparison.HasWon == false ? Tone::Red : Tone::Green);
    pill.GetRect().SetSize({300, 84});
    theme::Dress(theme::CaptionOf(pill), theme::Number(56));
    // Localized, because the numbers must follow the language's direction to be on their players' sides.
    Localizer::ApplyLocalization(
        &theme::CaptionOf(pill),
        LocalizedString(std::to_string((*score)[0]) + " - " + std::to_string((*score)[1])));
  }
  if (!comparison.HasTournamentCap) return;
  Image& cap = theme::CreatePill(row, "", Tone::Orange);
  cap.GetRect().SetSize({420, 64});
  Localizer::ApplyLocalization(&theme::CaptionOf(cap), "compare_players_level_cap");
}

static void ShowPicture(PlayerPictureView& view, const Services& services, const ComparedPlayer& player) {
  view.Setup(services, player.PictureUrl, player.VipTier, player.Deck->CharacterItemId(), player.Name);
}

void ComparePlayerView::ShowOpponentsPicture(const Services& services, const ComparedPlayer& opponent) {
  ShowPicture(*_opponentsPicture, services, opponent);
}

PlayerPictureView& ComparePlayerView::AddPlayer(RectTransform& row, const Services& services,
                                                const ComparedPlayer& player, const ComparedPlayer& other,
                                                bool hasWon) {
  const metagame::Deck& deck = *player.Deck;
  Image& half = theme::CreatePanel(row, kHalf, AttributePanel);
  half.takesTouches = false;
  PlayerPictureView& picture = theme::Pin(PlayerPictureView::Create(half, 92), {0, 1}, {66, -66}, {92, 92});
  ShowPicture(picture, services, player);
  Text& name = theme::CreateText(half, player.Name, theme::Strong(core::Color::White, 40).At(Align::Left));
  name.SetTags(false);
  name.GetRect().SetAnchors({0, 1}, {1, 1});
  name.GetRect().SetOffsets({128, player.Trophies ? -70.f : -96.f}, {-16, player.Trophies ? -16.f : -36.f});
  if (player.Trophies) {
    Image& trophies =
        theme::CreateLabel(half, player.IsGrandTour ? "crown" : "trophy",
                           core::FormatNumber(*player.Trophies, "N0"), Surface(core::Color::Clear));
    trophies.GetRect().SetPivot({0, 0.5f});
    trophies.GetObject().Get<Row>()->SetStyle({.spacing = 10, .align = 0});
    theme::Pin(trophies, {0, 1}, {128, -94}, {200, 50});
  }

  ItemCardView& champion = ItemCardView::Create(half, kChampion);
  theme::Pin(champion, {0, 0}, {16 + kChampion.x / 2, 30 + kChampion.y / 2}, kChampion);
  champion.Setup(ItemCardKind::MatchLog, MakeCardInfo(services, *deck[ItemType::CHARACTER]));
  if (hasWon) {
    Image& winner = theme::Pin(theme::CreatePill(champion, ""), {0.5f, 1}, {0, -10}, {220, 56});
    Localizer::ApplyLocalization(&theme::CaptionOf(winner), "match_winner");
  }

  // The string and the booster that the player used, beside the champion.
  RectTransform& taken = RectTransform::Create("Taken", &half.GetTransform());
  taken.SetAnchors({0, 0}, {1, 0});
  taken.SetOffsets({30 + kChampion.x, 30}, {-14, 30 + kChampion.y});
  taken.GetObject().Add<Grid>(GridStyle{.columns = 1, .cell = {kTaken.x, 0}, .spacing = {0, 5}});
  const auto add = [&](ConsumableCardInfo card) {
    ConsumableCardView::Create(taken, kTaken).Setup(ConsumableCardKind::MatchLog, std::move(card));
  };
  if (deck.HasItemEquipped(ItemType::STRING)) add(StringOf(services, *deck[ItemType::STRING]));
  if (!player.BoosterId.empty())
    add({.Sprite = services->ItemAssets->GetBoosterSprite(player.BoosterId, true)});
  SignatureMoveIconView& move =
      theme::Pin(SignatureMoveIconView::Create(half), {1, 0}, {-88, 56}, SignatureMoveIconView::Size);
  move.ShowSignatureMove(player.SignatureMoveLevel);
  if (!player.SignatureMoveLevel && other.SignatureMoveLevel) move.ShowNoSignatureMove();
  return picture;
}

ComparedPlayer DescribePlayer(const Services& services, const match::PlayerGameplayProfile& player,
                              std::span<const match::EndMatchConsumedBoosters> boosters, int32_t trophies) {
  const auto& remote = services->Configuration->RemoteConfiguration();
  ComparedPlayer compared{
      .Name = player.Name,
      .PictureUrl = player.ProviderUserPicUrl,
      .VipTier = player.VIPTier,
      .Trophies = trophies,
      .IsGrandTour = services->Caches->TrophyRoadCache->IsCharacterTrophiesOnGrandTour(trophies),
      .Deck = BuildDeck(player.EquippedItems, services->Configs->ItemsConfig, services->Configuration)};
  const auto drink = std::ranges::find_if(boosters, [&](const match::EndMatchConsumedBoosters& booster) {
    return booster.AmountConsumed > 0 && services->Configs->BoostersConfig->GetBoosterTypeSafe(booster.Id) ==
                                             match::BoosterType::ENERGY_DRINK;
  });
  if (remote.BoostersConfiguration.Enabled && drink != boosters.end()) compared.BoosterId = drink->Id;
  if (remote.SignatureMovesConfiguration.Enabled && !player.SignatureMove.IsNull())
    compared.SignatureMoveLevel = player.SignatureMove.Level + 1;
  return compared;
}

std::shared_ptr<PopupViewController<ComparePlayerView>> CreateComparePlayerViewController(
    const Services& services, const PlayerComparison& comparison) {
  const auto popup = core::Make<PopupViewController<ComparePlayerView>>(ComparePlayerView::Create());
  popup->TView().Setup(services, comparison);
  return popup;
}

}  // namespace ui
