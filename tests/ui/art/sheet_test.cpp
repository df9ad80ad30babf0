/*
 * Lays out icons, widgets and shop goods on canvases and passes each canvas to ExpectLooksLike
 * with the path of its picture. Positions, sizes, texts and states are all fixed in the code, so
 * changing one of them changes the sheet and calls for a new picture. Children of a panel are
 * placed relative to that panel, the rest relative to the canvas.
 */
#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/kept_picture.h"
#include "ui/art/icons.h"
#include "ui/theme/widgets.h"

// Compares sheets of the screens' building blocks with reference pictures.

namespace ui {
namespace {

struct SheetTest : core::EngineTest {
  // As a member it exists before the constructor body provides the icons.
  render::Device device{{.title = "test"}};
  SheetTest() { art::ProvideIcons(); }
};

TEST_F(SheetTest, IconsLookAsTheyDid) {
  Canvas& canvas = Canvas::Create("icons");
  theme::CreateBackground(canvas);
  // The order decides the place of each icon, so a name put in the middle shifts all that follow.
  // The last name belongs to no icon and shows what an unknown one looks like.
  constexpr const char* names[] = {
      "bolt",         "serve_dot",    "ball",         "string_ball", "flag",       "chat",
      "energy_drink", "agility",      "stamina",      "serve",       "volley",     "forehand",
      "coin",         "coins",        "gem",          "gems",        "trophy",     "ticket",
      "tickets",      "star",         "crown",        "flame",       "gift",       "piggy_bank",
      "medal",        "question",     "info",         "lock",        "gold_lock",  "person",
      "people",       "shop",         "cards",        "events",      "mail",       "clock",
      "settings",     "done",         "locked",       "more",        "less",       "upgrade",
      "back",         "next",         "cross",        "check",       "plus",       "refresh",
      "swap",         "play",         "home",         "chart",       "podium",     "emoji_smile",
      "emoji_laugh",  "emoji_love",   "racket",       "bag",         "gold_bag",   "king_bag",
      "BlueRacket",   "shoes",        "grip",         "wristband",   "trainer",    "workout",
      "outfit",       "string",       "strings",      "wildcard",    "mystery",    "shard",
      "token",        "club_badge_1", "club_badge_4", "Rookie2",     "slam",       "tour_2",
      "level",        "burst",        "floor",        "court",       "pennant",    "bush",
      "portrait_1",   "portrait_2",   "portrait_3",   "portrait_4",  "portrait_5", "nobody knows this"};
  for (int i = 0; const char* name : names) {
    // Eight icons make a row. Icon 9 is in column 1 of row 1, at x = -495 + 141 = -354 and y =
    // 1120 - 190 = 930. The 90 names fill eleven rows and two places of a twelfth.
    theme::Place(theme::CreateIcon(canvas, name), {-495.f + float(i % 8) * 141, 1120.f - float(i / 8) * 190},
                 {130, 130});
    ++i;
  }
  ExpectLooksLike(canvas, "tests/ui/art/icons.png");
}

TEST_F(SheetTest, WidgetsLookAsTheyDid) {
  using namespace theme;
  Canvas& canvas = Canvas::Create("widgets");
  CreateBackground(canvas);
  Place(CreateWallet(canvas, "coin", "12,480"), {20, 1090}, {318, 64});
  Place(CreateWallet(canvas, "gem", "356"), {372, 1090}, {301, 64});
  Place(CreateIconButton(canvas, "back"), {-474, 1090}, {96, 96});
  Place(CreateTitle(canvas, "PROFILE"), {-300, 980}, {460, 110});
  int i = 0;
  for (const char* name : {"PROFILE", "MATCHES", "SETTINGS"}) {
    Toggle& tab = Place(CreateTab(canvas, name), {-350.f + float(i) * 350, 850}, {330, 96});
    // Turns on the third tab, SETTINGS, and counts on in the same step, so i must not be used
    // after this in the loop.
    if (i++ == 2) tab.SetOn(true);
  }
  CreateBadge(Place(CreatePanel(canvas, {}, Row), {-180, 720}, {680, 110}), "2");
  // Kept by reference because the name and the trophies are created inside it.
  Image& own = Place(CreatePanel(canvas, {}, OwnRow), {-180, 595}, {680, 110});
  Place(CreateText(own, "Maya", Strong(Ink)), {-100, 0}, {200, 60});
  // Only the offset is set here, so the label keeps the size it was created with.
  CreateLabel(own, "trophy", "188", Surface(core::Color::Clear)).GetRect().SetOffset({200, 0});
  Place(CreateSwitch(canvas), {300, 720}, {164, 76});
  // A new switch is on, so the one above shows that state and this one the other.
  Place(CreateSwitch(canvas), {480, 720}, {164, 76}).SetOn(false);
  Place(CreateSlider(canvas), {370, 595}, {330, 96}).SetValue(0.6f);
  Place(CreateHeading(canvas, "DAILY DEALS", Tone::Orange), {0, 470}, {1013, 104});

  // Used by the tabs before, so it has to start from zero again.
  i = 0;
  // The first entry names std::tuple to fix the type of the list, and the braced ones are
  // converted to it.
  for (const auto& [sprite, name, tone] : {std::tuple("red_racket", "Comet", Tone::Common),
                                           {"shoe", "Swift Soles", Tone::Rare},
                                           {"king_bag", "King bag", Tone::Epic}}) {
    const CardFrame card = CreateCard(canvas, sprite, name, tone);
    Place(card.frame, {-355.f + float(i) * 355, 160}, {335, 448});
    // The three cards show an empty, a half and a full bar, matching "0/2", "1/2" and "2/2".
    card.progress.value = 0.5f * float(i);
    card.copies.SetText(std::to_string(i) + "/2");
    ++i;
  }
  const PopupFrame popup = CreatePopup(canvas, "TOURNAMENT WON!", 900);
  // Moves the whole popup below the cards. What is placed in the panel moves with it.
  popup.panel.GetRect().SetOffset({0, -560});
  CreateCloseButton(popup.panel);
  Place(CreateText(popup.panel, "You beat 31 players and climbed to", Plain(Ink, 44)), {0, 210}, {900, 60});
  Place(CreatePill(popup.panel, "GOLD LEAGUE"), {0, 130}, {360, 70});
  Place(CreateProgressBar(popup.panel, Tone::Orange), {0, 30}, {900, 56}).value = 0.64f;
  Place(CreateLabel(popup.panel, "clock", "2h 14m left"), {0, -60}, {330, 64});
  Place(CreateInputField(popup.panel, "Enter a code"), {0, -170}, {900, 110});
  // The two buttons reach from -450 to 450, the full 900 of the popup, with a gap of 474 - 426 =
  // 48 between them.
  Place(CreateButton(popup.panel, "SHARE", ButtonStyle::Blue), {-237, -330}, {426, 140});
  Place(CreateButton(popup.panel, "CLAIM", ButtonStyle::Green), {237, -330}, {426, 140});
  ExpectLooksLike(canvas, "tests/ui/art/widgets.png");
}

TEST_F(SheetTest, GoodsAndPlayersLookAsTheyDid) {
  using namespace theme;
  Canvas& canvas = Canvas::Create("goods");
  CreateBackground(canvas, SeasonScreen);
  Place(CreateHeading(canvas, "BAGS", Tone::Violet), {0, 1050}, {1013, 104});
  // The first price holds a sprite tag, so this also covers an icon drawn within a text.
  for (int i = 0; const auto& [sprite, price, style, tone] :
                  {std::tuple("gold_bag", "<sprite name=\"gem\">90", ButtonStyle::Blue, Tone::Common),
                   {"king_bag", "$4.99", ButtonStyle::Orange, Tone::Epic},
                   {"coins", "FREE", ButtonStyle::Green, Tone::Rare}}) {
    const GoodsFrame goods = CreateGoods(canvas, sprite, "Gold bag", tone);
    // The counter moves on inside the position, which gives x = -346, 0 and 346. With a width of
    // 321, that leaves 25 between neighbours.
    Place(goods.frame, {-346.f + float(i++) * 346, 740}, {321, 448});
    CreatePriceButton(goods.frame, price, style);
  }

  Image& stats = Place(CreatePanel(canvas, {}, DarkPanel), {-300, 150}, {400, 580});
  Image& light = Place(CreatePanel(canvas, {}), {220, 150}, {560, 580});
  for (int i = 0; const auto& [name, tone] : {std::pair("Agility", Tone::Agility),
                                              {"Stamina", Tone::Stamina},
                                              {"Serve", Tone::Serve},
                                              {"Volley", Tone::Volley},
                                              {"Forehand", Tone::Forehand},
                                              {"Backhand", Tone::Backhand}}) {
    // Draws the same line on the dark and the light panel, with white or ink text to suit. The
    // counter moves on after both, so they share a height.
    for (Image* panel : {&stats, &light}) {
      const StatLine stat = CreateStat(*panel, name, tone, panel == &stats ? core::Color::White : Ink);
      // Six lines run from 225 down to -225, which centres them in the panel.
      stat.rect.SetOffset({0, 225.f - float(i) * 90});
      stat.value.SetText("60");
      stat.bar.value = 0.6f;
    }
    ++i;
  }
  for (int i = 0; const char* player : {"portrait_1", "portrait_2", "portrait_3", "portrait_4"})
    Place(CreatePortrait(canvas, player), {-400.f + float(i++) * 170, -260}, {132, 132});
  Place(CreatePanel(canvas, {}, TabBar), {0, -1110}, {1125, 216});
  // Taller than the bar by 40 but centred 20 higher, so both end at -1218 below and the chosen
  // part rises 40 above the bar.
  Place(CreatePanel(canvas, {}, TabBarChosen), {0, -1090}, {342, 256});
  ExpectLooksLike(canvas, "tests/ui/art/goods.png");
}

}  // namespace
}  // namespace ui
