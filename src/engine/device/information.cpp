#include "engine/device/information.h"

#include <unistd.h>

#include "engine/device/model_override.h"

namespace device {

namespace {

std::string& ModelOverride() {
  static std::string model;
  return model;
}

// "de_AT.UTF-8" and "nds_DE" name a language and a region, "C" neither.
void ReadLocale(Information& information) {
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* locale = std::getenv(variable);
    if (!locale || !*locale) continue;
    const std::string_view text = locale;
    const size_t end = text.find('_');
    if (end == text.npos || text.size() < end + 3) return;
    information.language = text.substr(0, end);
    information.region = text.substr(end + 1, 2);
    return;
  }
}

std::string LocalOffset() {
  const time_t now = time(nullptr);
  tm local;
  localtime_r(&now, &local);
  const long minutes = std::abs(local.tm_gmtoff) / 60;
  char text[16];
  std::snprintf(text, sizeof text, "%c%02ld:%02ld", local.tm_gmtoff < 0 ? '-' : '+', minutes / 60 % 100,
                minutes % 60);
  return text;
}

}  // namespace

void OverrideModel(std::string model) { ModelOverride() = std::move(model); }

Information Information::Read() {
  Information information;
  char host[256] = "";
  gethostname(host, sizeof host - 1);
  information.model = ModelOverride().empty() ? host : ModelOverride();
  ReadLocale(information);
  information.timeZone = LocalOffset();
  information.memoryMegabytes =
      static_cast<int32_t>(int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE) / (1024 * 1024));
  information.processors = static_cast<int32_t>(std::max(1L, sysconf(_SC_NPROCESSORS_ONLN)));
  return information;
}

}  // namespace device
