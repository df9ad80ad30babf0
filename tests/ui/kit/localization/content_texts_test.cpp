// Checks the texts in content/texts, and the keys by which the code uses them.
#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "ui/kit/localization/file_provider.h"
#include "ui/kit/localization/localization.h"

namespace ui {
namespace {

namespace fs = std::filesystem;

// Returns all texts of a language. Each key may be in one file only.
std::map<std::string, std::string> TextsOf(const std::string& language) {
  // Shared by the tests below, so a repeated key fails whichever test reads that language. emplace
  // keeps the text that was read first, and the order of files in a folder isn't specified, so
  // which of two texts wins is left open.
  std::map<std::string, std::string> texts;
  for (const auto& file : fs::directory_iterator(FileProvider::BuiltLanguagesPath() / language)) {
    const json::Value document = json::ParseFile(file.path());
    for (const auto& [key, text] : document.Members())
      EXPECT_TRUE(texts.emplace(key, text.Text()).second) << key << " stands twice in " << language;
  }
  return texts;
}

// Returns quoted names of at least two words, such as "match_point_text".
std::set<std::string> NamesIn(std::string_view code) {
  std::set<std::string> names;
  // Every quote is tried as an opening one, closing quotes included, so an escaped or lone quote
  // can't put the scan out of step. What lies between two strings, such as a comma and a space,
  // fails the check of characters below.
  for (size_t begin = code.find('"'); begin != code.npos; begin = code.find('"', begin + 1)) {
    // After the last quote the inner find returns npos. The length is then huge, and substr cuts
    // it to the rest of the code.
    const std::string_view name = code.substr(begin + 1, code.find('"', begin + 1) - begin - 1);
    const bool isName = std::ranges::all_of(
        name, [](unsigned char c) { return std::islower(c) || std::isdigit(c) || c == '_'; });
    // An empty name passes all_of, but find returns npos for it, so front and back aren't reached.
    // Keep that order, as both are undefined on an empty view. Searching from 1 skips a leading
    // underscore: "deuce" and "_deuce" are dropped, "deuce_text" is kept.
    if (isName && name.find('_', 1) != name.npos && name.front() != '_' && name.back() != '_')
      names.emplace(name);
  }
  return names;
}

// Names that aren't keys of texts: preferences and events, tiles of the home screen and their states, and
// recoloured pictures.
const std::set<std::string> kOtherNames{"active_ticket",
                                        "active_with_enough_gems",
                                        "active_with_max_gems",
                                        "active_without_enough_gems",
                                        "blue_wildcard",
                                        "bot_friend_invites",
                                        "champion_badge",
                                        "coming_soon",
                                        "common_card",
                                        "common_cards",
                                        "common_wildcard",
                                        "double_defeat",
                                        "ending_soon",
                                        "enter_ads",
                                        "epic_card",
                                        "epic_wildcard",
                                        "free_kick",
                                        "green_ticket",
                                        "initialize_game",
                                        "is_forced_resync_migration",
                                        "last_rating_presented",
                                        "last_tour_unlock_seen",
                                        "lucky_block",
                                        "made_first_review",
                                        "match_log",
                                        "orange_ticket",
                                        "player_disconnected_after_spin",
                                        "player_disconnected_before_spin",
                                        "pop_a_barrel",
                                        "pre_load_total_time",
                                        "rare_card",
                                        "rare_wildcard",
                                        "sample_backend",
                                        "stats_override",
                                        "super_bullseye",
                                        "surprise_reward",
                                        "switch_account_steps",
                                        "title_ember",
                                        "title_flash",
                                        "title_meadow",
                                        "title_net",
                                        "title_royal",
                                        "total_time",
                                        "unique_card",
                                        "unique_wildcard",
                                        "watched_replay",
                                        "wheel_server_error",
                                        "widget_isnew"};

// Code that shows texts includes the localization. In such code, everything that looks like a key is one,
// unless it is a picture's name. The match names texts without showing them.
TEST(ContentTextsTest, EveryKeyInTheCodeHasAnEnglishText) {
  // The sources are expected in a folder beside the content, so the test needs the source tree and
  // not just a build.
  const fs::path source = core::Folders::Content().parent_path() / "src";
  // Files that are checked although they don't include the localization.
  const std::set<fs::path> alsoNamesTexts = {source / "match/simulation/strokes/stroke_hint_util.cpp"};
  std::set<std::string> pictures;
  for (const auto& file : fs::directory_iterator(core::Folders::Content() / "pictures"))
    pictures.insert(file.path().stem());
  // Names are collected first and judged after the walk. The walk has no fixed order, and files in
  // ui/art/ met late may still add names of pictures.
  std::vector<std::pair<std::string, std::set<std::string>>> files;
  for (const auto& file : fs::recursive_directory_iterator(source)) {
    if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
    const std::string code = core::ReadFile(file.path()).value();
    const std::string path = fs::relative(file.path(), source);
    // Names in the art code only widen what is allowed. They aren't checked themselves, even if
    // such a file includes the localization.
    if (path.starts_with("ui/art/"))
      pictures.merge(NamesIn(code));
    else if (alsoNamesTexts.contains(file.path()) ||
             (code.find("#include \"ui/kit/localization/") != code.npos &&
              !path.starts_with("ui/kit/localization/")))
      files.emplace_back(path, NamesIn(code));
  }
  // Without this, a changed include path would leave nothing to check and the test would pass.
  ASSERT_FALSE(files.empty());
  const auto english = TextsOf("en");
  for (const auto& [path, names] : files)
    for (const std::string& name : names)
      EXPECT_TRUE(english.contains(name) || pictures.contains(name) || kOtherNames.contains(name))
          << path << " names \"" << name << "\", which has no text in content/texts/en";
}

// Walks a document to any depth and checks the members that name texts. Arrays and objects call it
// again for what they hold. A plain value ends the walk, as the caller has already looked at it
// together with its name.
void ExpectTexts(const std::map<std::string, std::string>& texts, const json::Value& document,
                 const std::string& file) {
  if (document.IsArray())
    for (const json::Value& item : document.Items()) ExpectTexts(texts, item, file);
  if (!document.IsObject()) return;
  for (const auto& [name, value] : document.Members()) {
    ExpectTexts(texts, value, file);
    // With {"tour": {"nameKey": "deuce_text"}}, the object under "tour" is entered first and
    // "deuce_text" is looked up there. The ending is compared with its capital letter, so a member
    // called "key" isn't checked. An empty text stands for no key and is allowed.
    if (name.ends_with("Key") && value.IsText() && !value.Text().empty()) {
      EXPECT_TRUE(texts.contains(value.Text())) << file << ": " << name << " \"" << value.Text() << "\"";
    }
  }
}

// In documents, the key of a text is in a member such as "nameKey".
TEST(ContentTextsTest, EveryKeyInTheDocumentsHasAnEnglishText) {
  // Compared with the file name alone, so a file of this name is skipped in whatever folder it
  // lies.
  const std::set<std::string> others{"remote_config.json", "AnalyticsData.json"};  // have keys of other kinds
  const auto english = TextsOf("en");
  for (const auto& file : fs::recursive_directory_iterator(core::Folders::Content()))
    if (file.path().extension() == ".json" && !others.contains(file.path().filename()))
      ExpectTexts(english, json::ParseFile(file.path()), fs::relative(file.path(), core::Folders::Content()));
}

TEST(ContentTextsTest, TranslationsFitTheEnglishTexts) {
  // Returns the placeholders of a text without their closing brace: "{0} to {1}" gives "{0" and
  // "{1". Being a set, it ignores order and repetition, so a translation may turn the sentence
  // round or use a value twice, but may not lose or invent one.
  const auto holesOf = [](const std::string& text) {
    std::set<std::string> holes;
    for (size_t i = text.find('{'); i != text.npos; i = text.find('{', i + 1))
      holes.insert(text.substr(i, text.find('}', i) - i));
    return holes;
  };
  const auto english = TextsOf("en");
  const MetaData shipped = FileProvider::ReadBuiltMetaData().value();
  std::vector<std::string> languages = shipped.build_time_languages;
  // The booster wording is read like a language. Its keys and placeholders must fit the English
  // ones, but it may leave texts out, which is why the loop below skips the last check for it.
  languages.emplace_back(kBoosterWording);
  for (const std::string& language : languages) {
    const auto translated = TextsOf(language);
    for (const auto& [key, text] : translated) {
      // Has to be an ASSERT: the next line calls at, which throws for a key that English lacks.
      ASSERT_TRUE(english.contains(key)) << key << " in " << language << " has no English text";
      EXPECT_EQ(holesOf(text), holesOf(english.at(key))) << key << " in " << language;
    }
    if (language == kBoosterWording) continue;
    for (const auto& [key, text] : english)  // missing texts aren't taken from another language
      EXPECT_TRUE(translated.contains(key)) << key << " is missing in " << language;
  }
}

}  // namespace
}  // namespace ui
