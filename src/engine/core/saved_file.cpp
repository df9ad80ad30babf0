/*
 * Parses a file and hands it to the reader; on a core::Error it logs and moves the file aside,
 * while other exceptions pass through.
 */
#include "engine/core/saved_file.h"

#include "engine/core/files.h"
#include "engine/core/log.h"

namespace core {

void ReadSavedFile(const std::filesystem::path& file, const std::function<void(const json::Value&)>& read) {
  const auto text = ReadFile(file);
  if (!text) return;
  try {
    read(json::Parse(*text, file.string()));
  } catch (const Error& error) {
    const std::string aside = file.string() + ".unreadable";
    logging::Error(error, "It is put aside as {file}, and begins anew", {aside});
    // With an error code, a failed rename doesn't throw.
    std::error_code stays;
    std::filesystem::rename(file, aside, stays);
  }
}

}  // namespace core
