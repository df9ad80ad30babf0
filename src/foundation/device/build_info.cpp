#include "foundation/device/build_info.h"

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/resources.h"
#include "engine/core/text.h"

namespace foundation {
namespace {

constexpr std::string_view kHeader = "[BuildInfo]", kLastRun = "LastRunBuildNumber";

struct Field {
  std::string_view name;
  std::string BuildInfoData::*text = nullptr;
  bool BuildInfoData::*flag = nullptr;
};

constexpr std::array<Field, 8> kFields{{{"AppVersion", &BuildInfoData::AppVersion},
                                        {"BuildNumber", &BuildInfoData::BuildNumber},
                                        {"BuildDate", &BuildInfoData::BuildDate},
                                        {"IsRetail", nullptr, &BuildInfoData::IsRetail},
                                        {"IsEngineDevelopment", nullptr, &BuildInfoData::IsEngineDevelopment},
                                        {"CompanyName", &BuildInfoData::CompanyName},
                                        {"ProductName", &BuildInfoData::ProductName},
                                        {"iPhoneBundleIdentifier", &BuildInfoData::iPhoneBundleIdentifier}}};

bool ParseFlag(std::string_view text) {
  if (core::EqualsIgnoringCase(text, "true")) return true;
  if (core::EqualsIgnoringCase(text, "false")) return false;
  throw core::Format("BuildInfo: \"" + std::string(text) + "\" is neither True nor False");
}

struct State {
  std::optional<BuildInfoData> data;
  std::string lastRun;
};

State Load() {
  State state;
  const auto text = core::Resources::Text("BuildInfo");
  if (!text) return state;
  state.data = BuildInfoData::Parse(*text);
  state.lastRun = core::Preferences::GetText(kLastRun);
  logging::Information("{build} Last run build number: {last}", {state.data->ToText(), state.lastRun});
  core::Preferences::SetText(kLastRun, state.data->BuildNumber);
  core::Preferences::Save();
  return state;
}

std::optional<State> current;

const State& Now() {
  if (!current) current = Load();
  return *current;
}

}  // namespace

BuildInfoData BuildInfoData::Parse(std::string_view text) {
  const auto lines = core::Split(text, '\n');
  if (core::Trim(lines.front()) != kHeader) throw core::Format("Not a BuildInfo");
  BuildInfoData data;
  for (const std::string_view line : std::span(lines).subspan(1)) {
    const size_t colon = line.find(':');
    const auto field = std::ranges::find(kFields, line.substr(0, colon), &Field::name);
    if (colon == line.npos || field == kFields.end()) continue;
    const std::string_view value = core::Trim(line.substr(colon + 1));
    if (field->text)
      data.*field->text = value;
    else
      data.*field->flag = ParseFlag(value);
  }
  return data;
}

std::string BuildInfoData::ToText() const {
  std::string text(kHeader);
  for (const Field& field : kFields) {
    text += "\n" + std::string(field.name) + ": ";
    text += field.text ? this->*field.text : this->*field.flag ? "True" : "False";
  }
  return text;
}

void BuildInfo::Initialize() { current = Load(); }
const std::optional<BuildInfoData>& BuildInfo::Data() { return Now().data; }
std::string BuildInfo::BuildNumber() { return Data() ? Data()->BuildNumber : ""; }
std::string BuildInfo::AppVersion() { return Data() ? Data()->AppVersion : ""; }
const std::string& BuildInfo::LastRunBuildNumber() { return Now().lastRun; }
bool BuildInfo::HasBuildNumberChanged() { return Data() && Data()->BuildNumber != LastRunBuildNumber(); }

}  // namespace foundation
