#include "engine/device/secret_store.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/log.h"

namespace device {

namespace {

constexpr size_t kKeyLength = 32, kNonceLength = 12, kTagLength = 16;

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

void Check(int result) {
  if (result != 1) throw core::InvalidOperation("the secret store's encryption failed");
}

std::string Random(size_t length) {
  std::string bytes(length, '\0');
  Check(RAND_bytes(Bytes(bytes), static_cast<int>(length)));
  return bytes;
}

std::string ToHex(std::string_view bytes) {
  std::string text;
  for (const unsigned char byte : bytes) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

std::string FromHex(std::string_view text) {
  std::string bytes;
  for (size_t i = 0; i + 1 < text.size(); i += 2) {
    unsigned value = 0;
    std::from_chars(text.data() + i, text.data() + i + 2, value, 16);
    bytes += static_cast<char>(value);
  }
  return bytes;
}

// AES-256-GCM; the name is bound in, so that one secret can't be put in another's place.
std::string Encrypt(const std::string& key, std::string_view name, std::string_view secret) {
  const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  const std::string nonce = Random(kNonceLength);
  std::string hidden(secret.size(), '\0'), tag(kTagLength, '\0');
  int length = 0;
  Check(EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(std::string_view(key)),
                           Bytes(std::string_view(nonce))));
  Check(EVP_EncryptUpdate(cipher.get(), nullptr, &length, Bytes(name), static_cast<int>(name.size())));
  Check(EVP_EncryptUpdate(cipher.get(), Bytes(hidden), &length, Bytes(secret),
                          static_cast<int>(secret.size())));
  Check(EVP_EncryptFinal_ex(cipher.get(), nullptr, &length));
  Check(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTagLength, tag.data()));
  return nonce + tag + hidden;
}

std::optional<std::string> Decrypt(const std::string& key, std::string_view name, std::string_view stored) {
  if (stored.size() < kNonceLength + kTagLength) return std::nullopt;
  const std::string_view nonce = stored.substr(0, kNonceLength);
  std::string tag(stored.substr(kNonceLength, kTagLength));
  const std::string_view hidden = stored.substr(kNonceLength + kTagLength);
  const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string secret(hidden.size(), '\0');
  int length = 0;
  Check(EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(std::string_view(key)),
                           Bytes(nonce)));
  Check(EVP_DecryptUpdate(cipher.get(), nullptr, &length, Bytes(name), static_cast<int>(name.size())));
  Check(EVP_DecryptUpdate(cipher.get(), Bytes(secret), &length, Bytes(hidden),
                          static_cast<int>(hidden.size())));
  Check(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTagLength, tag.data()));
  if (EVP_DecryptFinal_ex(cipher.get(), nullptr, &length) != 1) return std::nullopt;
  return secret;
}

class SecretStore final : public ISecretStore {
 public:
  explicit SecretStore(const std::filesystem::path& folder) : _file(folder / "secrets.json") {
    const std::filesystem::path keyFile = folder / "secrets.key";
    _key = core::ReadFile(keyFile).value_or("");
    if (_key.size() != kKeyLength) core::ReplaceFile(keyFile, _key = Random(kKeyLength));
    Read();
  }

  void Set(const std::string& name, std::string_view secret) override {
    std::lock_guard lock(_mutex);
    Read();  // another running game may have changed the file
    _secrets.Set(name, ToHex(Encrypt(_key, name, secret)));
    Save();
  }

  std::optional<std::string> Get(const std::string& name) override {
    std::lock_guard lock(_mutex);
    const json::Value* stored = _secrets.Find(name);
    if (!stored || !stored->IsText()) return std::nullopt;
    return Decrypt(_key, name, FromHex(stored->Text()));
  }

  bool Contains(const std::string& name) override {
    std::lock_guard lock(_mutex);
    return _secrets.Contains(name);
  }

  std::vector<std::string> Names(std::string_view prefix) override {
    std::lock_guard lock(_mutex);
    std::vector<std::string> names;
    for (const auto& [name, stored] : _secrets.Members())
      if (name.starts_with(prefix)) names.push_back(name);
    return names;
  }

  void Delete(const std::string& name) override {
    std::lock_guard lock(_mutex);
    Read();
    if (_secrets.Remove(name)) Save();
  }

  void DeleteAll(std::string_view prefix) override {
    std::lock_guard lock(_mutex);
    Read();
    json::Value kept = json::Object();
    for (const auto& [name, stored] : _secrets.Members())
      if (!name.starts_with(prefix)) kept.Set(name, stored);
    if (kept.Members().size() == _secrets.Members().size()) return;
    _secrets = std::move(kept);
    Save();
  }

 private:
  void Read() {
    _secrets = json::Object();
    try {
      if (const auto text = core::ReadFile(_file)) _secrets = json::Parse(*text, _file.string());
    } catch (const core::Error& error) {
      logging::Error("Stored secrets can't be read and start anew: {reason}", {error.what()});
    }
    if (!_secrets.IsObject()) _secrets = json::Object();
  }
  void Save() { core::ReplaceFile(_file, json::Write(_secrets, 2)); }

  std::mutex _mutex;
  std::filesystem::path _file;
  std::string _key;
  json::Value _secrets;
};

}  // namespace

std::shared_ptr<ISecretStore> MakeSecretStore(std::filesystem::path folder) {
  return std::make_shared<SecretStore>(folder);
}

}  // namespace device
