/*
 * Lays out one signature move as a scrolling column: portrait, level bar, difficulty, attribute
 * cells, descriptions and effect tables. Create calls the builders in the order of the page, since
 * each of them appends to the same column, _page. The level from the cache counts from 0 and is
 * negative while the player doesn't own the move, and each part treats that case in its own way.
 * The function at the end finds the move by its champion and wraps the view in a controller.
 */
#include "ui/screens/signaturemoves/move_progress.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tooltip_view.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/rewards/unlock_ceremony.h"
#include "ui/screens/signaturemoves/attribute_cell.h"
#include "ui/screens/signaturemoves/move_pages.h"

namespace ui {

using core::Color;
using metagame::SignatureMoveConfig;

// Width of the portrait and of the rows. The column's side padding is derived from it.
static constexpr float kWidth = 919;

SignatureMoveProgressView& SignatureMoveProgressView::Create(const Services& services,
                                                             const SignatureMoveConfig& move) {
  // The ground takes the champion's gradient and moves the colour of each stop 40 % of the way to
  // Night. Only the colours change, so the gradient keeps its course.
  Fill ground = Fill::Of(services->ItemAssets->GetCharacterItemAsset(move.CharacterItemId).Color, 45);
  for (Fill::Stop& stop : ground.stops) stop.color = core::Lerp(stop.color, theme::Night, 0.4f);
  auto& view = ScreenView::Create<SignatureMoveProgressView>("SignatureMoveProgressView", Surface(ground));
  view._page = &theme::CreateScrollColumn(view.Content()).content;
  // Splits what the rows leave of a width of 1125 between both sides: (1125 - 919) / 2 = 103.
  view._page->GetObject().Get<Column>()->SetStyle(
      {.spacing = 20, .padding = Padding::Sides((1125 - kWidth) / 2, 20), .stretch = true});

  const int32_t level = services->Caches->SignatureMoveCache->GetSignatureMoveLevel(move.Id);
  view.BuildPortrait(services, move, level >= 0);
  // GetMaxLevel counts from 0 as well, so a maximum of 4 means 5 levels.
  view.BuildProgress(level, move.GetMaxLevel() + 1);
  Image& difficulty = view.AddRow("Difficulty", "signature_moves_dificulty",
                                  "signature_move_tooltip_activation_difficulty_description");
  theme::Pin(CreateDots(difficulty, move.ActivationDifficultLevel, 36), {1, 0.5f}, {-110, 0}, {160, 36});
  // A move that isn't owned has no values of its own, so the page shows those of the first level,
  // 0.
  view.BuildAttributes(move, std::max(level, 0));
  return view;
}

// Shows the champion, the move's title and the surname. A move that isn't owned gets a tinted
// picture with a lock on it.
void SignatureMoveProgressView::BuildPortrait(const Services& services, const SignatureMoveConfig& move,
                                              bool isOwned) {
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  Image& portrait = theme::CreatePanel(
      *_page, {kWidth, 640},
      Surface(ChampionFill(assets.GetCharacterItemAsset(move.CharacterItemId)), 46).Border(8));
  theme::CreateIcon(portrait, "glow").GetRect().Fill(40, 0, 40, 0);
  // The panel is 919 by 640 with a border of 8, so the picture is 16 smaller each way: 903 by 624.
  auto& picture = CharacterPicture::Create(portrait, {kWidth - 16, 624}, {1.02f, 1.96f});
  theme::RectOf(picture).Fill(8, 8, 8, 8);
  picture.Setup(LookInOwnGear(services, move.CharacterItemId), /*forceLookAt=*/true);
  if (!isOwned) {
    picture.SetColor(theme::Shade.WithAlpha(0.7f));
    theme::Place(theme::CreateIcon(portrait, "lock"), {0, 60}, {160, 160}).GetObject().name = "Lock";
  }

  Image& strip = theme::CreatePanel(portrait, {}, Surface(theme::Night.WithAlpha(0.62f)).Round(0, 38));
  strip.GetRect().SetAnchors({0, 0}, {1, 0});
  // The offsets of 8 keep the strip inside the panel's border. It reaches up to 168, which makes
  // it 160 high.
  strip.GetRect().SetOffsets({8, 8}, {-8, 168});
  // `below` and `above` are insets within the strip's height of 160. The title gets 160 - 58 - 4 =
  // 98 and the surname 160 - 10 - 100 = 50. The 300 on the right keep both away from the
  // signature.
  const auto write = [&](const LocalizedString& text, const theme::Lettering& lettering, float below,
                         float above) {
    Text& written = theme::CreateText(strip, "", lettering);
    written.GetRect().Fill(40, below, 300, above);
    Localizer::ApplyLocalization(&written, text);
  };
  write(GetMoveTitle(move), theme::Title(80).At(Align::Left), 58, 4);
  write(assets.GetCharacterSurname(move.CharacterItemId), theme::Strong(theme::PaleGold, 42).At(Align::Left),
        10, 100);
  if (const auto signature = assets.GetCharacterUnlockSignatureSprite(move.CharacterItemId)) {
    Image& image = theme::Pin(theme::CreateIcon(portrait, ""), {1, 0}, {-160, 130}, {340, 340});
    // The sprite arrives through a callback, so the image exists without one until then. The view
    // holds the connection in _loading.
    _loading = signature->ApplyToCallback(
        [shown = core::Ref<Image>(&image)](const auto& sprite) { shown->sprite = sprite; });
  }
}

// A touch on the row explains it.
Image& SignatureMoveProgressView::AddRow(std::string name, std::string_view titleKey,
                                         std::string_view explanationKey) {
  // Adds a captioned row to the page and returns it, so that the caller can pin its own content to
  // the right edge. The caption leaves 420 free there, enough for the level bar of 380.
  Image& row = theme::CreatePanel(*_page, {kWidth, 100}, theme::Row);
  row.GetObject().name = std::move(name);
  CreateLocalizedText(row, titleKey, theme::Strong(theme::Ink, 42).At(Align::Left))
      .GetRect()
      .Fill(36, 0, 420, 0);
  // The click comes long after this call, so the handler keeps its own string instead of the view
  // it was given. The text is looked up at the click.
  Own(row.GetObject().Add<AnimatedButton>().Clicked.Add(
      [&row, page = &GetTransform(), explanation = std::string(explanationKey)] {
        TooltipView& tooltip = TooltipView::Create(row);
        tooltip.GetTransform().SetParent(page);
        tooltip.Setup(Localizer::Localize(explanation));
        tooltip.Show();
      }));
  return row;
}

// `level` counts from 0, while the bar and its text count from 1. With 5 levels, level 1 gives 2/5
// and fills 0.4 of the bar; a move that isn't owned comes in as -1 and gives 0/5.
void SignatureMoveProgressView::BuildProgress(int32_t level, int32_t levels) {
  Image& row = AddRow("Level", "level_label_title", "signature_move_tooltip_level_description");
  const bool isMaxLevel = level + 1 == levels;
  Bar& bar = theme::CreateProgressBar(row, isMaxLevel ? theme::Tone::Gold : theme::Tone::Blue);
  theme::Pin(bar, {1, 0.5f}, {-218, 0}, {380, 60});
  // Dividing as integers would give 0 for every level below the last.
  bar.value = float(level + 1) / float(levels);
  theme::CreateText(bar, std::to_string(level + 1) + "/" + std::to_string(levels),
                    theme::Caption(theme::Tone::Player, 42))
      .GetRect()
      .Fill(12, 0, 12, 0);
}

// Parses the attributes once and shows them twice, as cells and as tables. The cells leave out
// attributes without an icon; the tables include them. `level` must not be negative here, which
// Create ensures.
void SignatureMoveProgressView::BuildAttributes(const SignatureMoveConfig& move, int32_t level) {
  const SignatureMoveAttributes attributes = ParseAttributeData(move.GetPhysics(level), move.Type);
  const auto addGrid = [&](float height) -> RectTransform& {
    RectTransform& grid = RectTransform::Create("Grid", _page.Get());
    grid.GetObject().Add<Grid>(GridStyle{.columns = 2, .cell = {0, height}, .spacing = {12, 12}});
    return grid;
  };
  RectTransform& cells = addGrid(124);
  size_t shown = 0;
  for (const SignatureMoveAttributeData& attribute : attributes) {
    if (!HasIcon(attribute)) continue;
    auto& cell = SignatureMoveAttributeViewController::Create(cells, GetTransform());
    cell.GetObject().Get<Image>()->surface = theme::Row;
    cell.Setup(attribute);
    // AttributeLevels is matched by the number of cells so far, not by the attribute's place. If
    // the second of three attributes has no icon, the third one takes entry 1. Cells beyond the
    // end of the list get a strength of 1.
    cell.ShowStrength(shown < move.AttributeLevels.size() ? move.AttributeLevels[shown] : 1);
    ++shown;
  }

  Image& words = theme::CreatePanel(*_page, {}, theme::Row);
  words.GetObject().Add<Column>(
      StackStyle{.spacing = 16, .padding = Padding::Sides(36, 24), .stretch = true});
  CreateMoveDescriptions(words, GetMoveDescriptions(move));

  RectTransform& tables = addGrid(0);
  for (const SignatureMoveAttributeData& attribute : attributes) {
    Image& table = CreateMoveTable(tables, BuildTable(attribute, move.GetIsPercentageBased()));
    // Replaces the ground that CreateMoveTable gives its frame.
    table.surface = Surface(Color::White.WithAlpha(0.85f), 20);
  }
}

std::shared_ptr<SignatureMoveProgressViewController> CreateSignatureMoveProgressViewController(
    const Services& services, std::string_view characterId) {
  const SignatureMoveConfig* const move =
      services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(characterId);
  // The view takes the move by reference, so a champion without one has to stop here.
  if (!move) throw core::Argument("there is no signature move of " + std::string(characterId));
  return core::Make<SignatureMoveProgressViewController>(SignatureMoveProgressView::Create(services, *move));
}

}  // namespace ui
