#include "engine/core/folders.h"

#include "engine/core/error.h"

namespace core {

namespace fs = std::filesystem;

namespace {

fs::path FindContent() {
  if (const char* chosen = std::getenv("RUDARA_CONTENT")) return fs::absolute(chosen);
  std::error_code error;
  for (const fs::path& start :
       {fs::read_symlink("/proc/self/exe", error).parent_path(), fs::current_path(error)})
    for (fs::path folder = start; !folder.empty(); folder = folder.parent_path()) {
      if (fs::is_directory(folder / "content", error)) return folder / "content";
      if (folder == folder.root_path()) break;
    }
  throw InvalidOperation("the game's content is missing: RUDARA_CONTENT must name its folder");
}

std::mutex dataMutex;
fs::path& ChosenData() {
  static auto* data = new fs::path;
  return *data;
}

}  // namespace

fs::path Folders::Content() {
  static const auto* content = new fs::path(FindContent());
  return *content;
}

fs::path Folders::Data() {
  std::lock_guard lock(dataMutex);
  fs::path& data = ChosenData();
  if (!data.empty()) return data;
  const char* chosen = std::getenv("RUDARA_DATA");
  const fs::path folder = chosen ? fs::absolute(chosen) : Content().parent_path() / "data";
  if (fs::create_directories(folder)) fs::permissions(folder, fs::perms::owner_all);
  return data = folder;
}

void Folders::SetData(fs::path folder) {
  std::lock_guard lock(dataMutex);
  ChosenData() = std::move(folder);
}

}  // namespace core
