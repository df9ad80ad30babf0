/*
 * Reads text files from the content folder, and keeps a table of objects that are made on first
 * use. The table is keyed by type and address together, so one address can serve several types.
 */
#include "engine/core/resources.h"

#include "engine/core/files.h"
#include "engine/core/folders.h"

namespace core {

namespace {

struct Resource {
  std::function<std::shared_ptr<void>()> make;
  std::shared_ptr<void> made;
};
using Key = std::pair<std::type_index, std::string>;
std::map<Key, Resource>& AllResources() {
  static auto* resources = new std::map<Key, Resource>;
  return *resources;
}

}  // namespace

std::optional<std::string> Resources::Text(std::string_view address) {
  const std::filesystem::path path = Folders::Content() / "resources" / address;
  for (const char* ending : {".txt", ".json"})
    if (auto text = ReadFile(path.string() + ending)) return text;
  return std::nullopt;
}

void Resources::ProvideAny(std::type_index type, std::string address,
                           std::function<std::shared_ptr<void>()> make) {
  // Providing again drops the object made before: the next load makes a new one, while earlier
  // holders keep theirs.
  AllResources().insert_or_assign(Key(type, std::move(address)), Resource{std::move(make), nullptr});
}

std::shared_ptr<void> Resources::LoadAny(std::type_index type, std::string_view address) {
  const auto found = AllResources().find(Key(type, address));
  if (found == AllResources().end()) return nullptr;
  Resource& resource = found->second;
  // A maker that returned null is asked again at the next load.
  if (!resource.made) resource.made = resource.make();
  return resource.made;
}

}  // namespace core
