#pragma once

namespace foundation {

// The key with which programs sign what they store in the object storage (see RequestSigner). Whoever has it
// can replace any file there, so it is never logged.
struct StorageKey {
  std::string access;  // the key's name: requests show it
  std::string secret;

  // Returns the key that an operator has set in AWS_S3_ACCESS_KEY and AWS_S3_SECRET_KEY, or nullopt if both are
  // empty. Throws core::Argument if only one is.
  static std::optional<StorageKey> FromSettings(const std::string& access, const std::string& secret);

  // Returns the key that a back end has made for itself and for the match servers of its installation.
  // `folder` is the back end's data folder. Throws core::InvalidOperation if there is no key yet.
  static StorageKey Read(const std::filesystem::path& folder);

  // Returns the same key, and makes it if it is missing or damaged. Only this user can read its file.
  static StorageKey ReadOrMake(const std::filesystem::path& folder);
};

}  // namespace foundation
