#pragma once

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "platform/modules/firebase_wrapper.h"

namespace platform {

// Reads what was sent to crash reporting, which starts once per process. Create one in each test that needs
// it.
class CrashLog {
 public:
  CrashLog() {
    FirebaseWrapper::Use({.sdk = MakeCrashReportFile(_file)});
    FirebaseWrapper::InitializeFirebase().Forget();
  }
  bool Contains(std::string_view text) const {
    return core::ReadFile(_file).value_or("").find(text) != std::string::npos;
  }

 private:
  const std::filesystem::path _file = core::Folders::Data() / "crash-reports.jsonl";
};

}  // namespace platform
