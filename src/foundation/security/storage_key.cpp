#include "foundation/security/storage_key.h"

#include "engine/core/error.h"
#include "engine/core/file_lock.h"
#include "engine/core/files.h"
#include "foundation/security/crypto.h"

namespace foundation {

namespace {

constexpr size_t kSecretBytes = 32;

std::filesystem::path FileIn(const std::filesystem::path& folder) { return folder / "storage_key"; }

// Returns nullopt if the file is missing, empty or damaged.
std::optional<StorageKey> Find(const std::filesystem::path& folder) {
  const std::string secret = core::ReadFile(FileIn(folder)).value_or("");
  const bool isWhole = secret.size() == 2 * kSecretBytes &&
                       std::ranges::all_of(secret, [](uint8_t c) { return std::isxdigit(c); });
  return isWhole ? std::optional(StorageKey{"installation", secret}) : std::nullopt;
}

}  // namespace

std::optional<StorageKey> StorageKey::FromSettings(const std::string& access, const std::string& secret) {
  if (access.empty() != secret.empty())
    throw core::Argument("AWS_S3_ACCESS_KEY and AWS_S3_SECRET_KEY go together");
  return access.empty() ? std::nullopt : std::optional(StorageKey{access, secret});
}

StorageKey StorageKey::Read(const std::filesystem::path& folder) {
  if (auto key = Find(folder)) return *std::move(key);
  throw core::InvalidOperation("no back end has made a key in " + FileIn(folder).string() +
                               ". If it has another data folder, set AWS_S3_ACCESS_KEY and AWS_S3_SECRET_KEY");
}

StorageKey StorageKey::ReadOrMake(const std::filesystem::path& folder) {
  if (auto key = Find(folder)) return *std::move(key);
  std::filesystem::create_directories(folder);
  // If several programs start at once, the first makes the key, and the others wait for it.
  core::FileLock lock(FileIn(folder));
  if (!lock.Take(std::chrono::seconds(10)))
    throw core::InvalidOperation("another program keeps " + FileIn(folder).string() + " locked");
  if (!Find(folder)) core::ReplaceFile(FileIn(folder), RandomHex(kSecretBytes));
  return Read(folder);
}

}  // namespace foundation
