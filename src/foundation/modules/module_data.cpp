/*
 * Loads a module's JSON settings, trying the platform's own resource before the common one.
 */
#include "foundation/modules/module_data.h"

#include "engine/core/resources.h"
#include "engine/device/information.h"

namespace foundation {

json::Value LoadModuleData(std::string_view typeName) {
  using device::Platform;
  const std::string name(typeName);
  const Platform platform = device::Information().platform;
  const std::string own = platform == Platform::Android  ? name + "_Android"
                          : platform == Platform::IPhone ? name + "_iOS"
                                                         : name;
  // The first resource found is used alone; the two aren't merged. On other platforms both names
  // are the same.
  for (const std::string& resource : {own, name})
    if (const auto text = core::Resources::Text(resource)) return json::Parse(*text, resource);
  return {};
}

}  // namespace foundation
