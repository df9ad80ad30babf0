#include "ui/screens/signaturemoves/move_tables.h"

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "metagame/model/items/metagame_signature_moves_config.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/signaturemoves/move_texts.h"

namespace ui {
namespace {

using enum AttributeIdentifierType;
using match::SignatureMoveType;
using metagame::SignatureMovePhysics;

struct MoveTablesTest : core::EngineTest {
  MoveTablesTest() { Localization::SetPreferredLanguageAsync("en").Forget(); }
  ~MoveTablesTest() override { Localization::Reset(); }

  static SignatureMovePhysics Steps(float steps) {
    SignatureMovePhysics physics;
    physics.MaxStack = steps;
    return physics;
  }
  static std::string Lines(const SignatureMoveTable& table) {
    std::string lines;
    for (const auto& [left, right] : table.Lines)
      lines += (left ? left->Text + ": " : "") + right.Text + "; ";
    return lines;
  }
};

TEST_F(MoveTablesTest, AttributesAreThoseThatTheMoveHas) {
  EXPECT_TRUE(ParseAttributeData({}, SignatureMoveType::StrongArm).empty());

  SignatureMovePhysics physics = Steps(20);
  physics.ChanceActivate = 0.35f;
  physics.CriticalGuaranteedMultiplier = 1.5f;
  physics.FronthandPower = 1.15f;
  physics.NumberOfStrokesActive = 3;
  const auto textsOf = [&](SignatureMoveType type) {
    std::string texts;
    for (const SignatureMoveAttributeData& attribute : ParseAttributeData(physics, type))
      texts += std::string(core::Name(attribute.Identifier.Type())) +
               (HasIcon(attribute) ? " " + attribute.ValueText() : "") + "; ";
    return texts;
  };
  EXPECT_EQ(textsOf(SignatureMoveType::UnderarmServe),
            "CHANCE_ACTIVATE; POWER_BUFF_FOREHAND 15%; CRITICAL_GUARANTEED +50%; STROKE_COUNT_ACTIVE; ");
  EXPECT_EQ(textsOf(SignatureMoveType::Smash360),
            "POWER_BUFF_FOREHAND 15%; CRITICAL_GUARANTEED +50%; STROKE_COUNT_ACTIVE; ");
  EXPECT_EQ(textsOf(SignatureMoveType::TheBastion),
            "CHANCE_ACTIVATE; POWER_BUFF_FOREHAND 15%; CRITICAL_GUARANTEED +50%; STROKE_COUNT_ACTIVE; "
            "STROKES_TO_MAX 20; ");
}

TEST_F(MoveTablesTest, EachStepOfABuffHasItsLine) {
  SignatureMoveAttributeData buff{POWER_BUFF_FOREHAND, 1.3f, 3};
  EXPECT_EQ(Lines(BuildTable(buff, false)), "1: + 10%; 2: + 20%; 3: + 30%; ");
  EXPECT_EQ(Lines(BuildTable(buff, true)), "+ 30%; ");
  buff = {SPEED_BUFF_AGILITY, 0.8f, 0, 2};
  EXPECT_EQ(Lines(BuildTable(buff, false)), "1: - 10%; 2: - 20%; ");
  EXPECT_EQ(Lines(BuildTable({CHANCE_ACTIVATE, 0.35f, 3}, false)), "35%; ");
  EXPECT_EQ(Lines(BuildTable({STROKE_COUNT_ACTIVE, 3, 3}, false)), "3; ");
}

TEST_F(MoveTablesTest, PagesHaveRoomForTwoSingleLinesOrOneTable) {
  const auto pagesOf = [](std::initializer_list<size_t> lengths) {
    std::vector<SignatureMoveTable> tables;
    for (const size_t length : lengths) tables.emplace_back().Lines.resize(length);
    std::vector<size_t> pages;
    for (const auto& page : DivideIntoPages(std::move(tables))) pages.push_back(page.size());
    return pages;
  };
  EXPECT_EQ(pagesOf({}), std::vector<size_t>{});
  EXPECT_EQ(pagesOf({1, 1, 1}), (std::vector<size_t>{2, 1}));
  EXPECT_EQ(pagesOf({5, 1, 1, 3}), (std::vector<size_t>{1, 2, 1}));
}

TEST_F(MoveTablesTest, EachMoveSaysWhatItDoes) {
  metagame::MetagameSignatureMovesConfig moves;
  moves.UpdateConfig(json::Object(
      {{"content", json::ParseFile(core::Folders::Content() / "metagame/signature_moves.json")}}));
  for (const auto& [id, move] : moves.SignatureMoveCollection()) {
    const auto [activation, effect, reset] = GetMoveDescriptions(move);
    for (const LocalizedString& text : {GetMoveTitle(move), activation, effect, reset})
      EXPECT_FALSE(text.Text.starts_with("signature_move_"))
          << text.Text << " has no text in content/texts/en";
  }
}

}  // namespace
}  // namespace ui
