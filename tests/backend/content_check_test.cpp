#include "backend/content_check.h"

#include <gtest/gtest.h>

#include "backend/services.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"

namespace backend {
namespace {

// What nobody noticed before a player asked for it ended the back end, or every match.
TEST(ContentCheckTest, AMistakeInADocumentIsNamedAndChangesNothing) {
  const auto folder = core::Folders::Data() / "content_check_test", content = folder / "metagame";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  std::filesystem::copy(core::Folders::Content() / "metagame", content);
  Services services(folder, content, "test");
  const struct {
    const char *document, *place, *key, *mistake;
  } cases[] = {{"population", "clubNames", "first", "[]"},
               {"tournaments", "", "qualified", R"("half of them")"},
               {"tournaments", "", "winnerTitle", R"("nobody's")"},
               {"economy", "wonBags", "sequence", "[]"},
               {"matchmaking", "", "botSkills", R"([{"fromTrophies": 0}])"}};
  for (const auto& [name, place, key, mistake] : cases) {
    const auto file = content / (std::string(name) + ".json");
    const json::Value before = json::ParseFile(file);
    json::Value wrong = before, part = *place ? before[place] : before;
    part.Set(key, json::Parse(mistake));
    if (*place)
      wrong.Set(place, part);
    else
      wrong = part;
    core::ReplaceFile(file, json::Write(wrong));
    logging::Capture log;
    services.Change([] { return 0; });
    EXPECT_TRUE(log.Contains(name)) << name;
    EXPECT_EQ(services.documents.Content(name), before);
    core::ReplaceFile(file, json::Write(before));
  }
}

}  // namespace
}  // namespace backend
