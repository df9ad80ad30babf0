#pragma once

namespace foundation {

// What the build says about itself.
struct BuildInfoData {
  std::string AppVersion, BuildNumber, BuildDate;
  bool IsRetail = false, IsEngineDevelopment = false;
  std::string CompanyName, ProductName, iPhoneBundleIdentifier;

  static BuildInfoData Parse(std::string_view text);  // throws core::Format
  std::string ToText() const;
};

class BuildInfo {
 public:
  static void Initialize();  // call at the program's start; remembers which build ran

  static const std::optional<BuildInfoData>& Data();  // nullopt if the build left no information
  static std::string BuildNumber();
  static std::string AppVersion();
  static const std::string& LastRunBuildNumber();  // of the previous run
  static bool HasBuildNumberChanged();             // since the last run
};

}  // namespace foundation
