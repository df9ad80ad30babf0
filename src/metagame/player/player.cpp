#include "metagame/player/player.h"

#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "platform/modules/backup_prefs.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

using core::Preferences;
using platform::BackupPrefs;

namespace {

constexpr int32_t kRestored = 1, kRestoredWithOwnToken = 2;

void Report(const std::string& what, const std::exception& error) {
  platform::ObservabilityToolsWrapper::LogError(what + ": " + error.what(), {});
}

core::Task<> Next(core::Task<> before, std::string failure, std::function<core::Task<>()> change) {
  co_await before;
  try {
    co_await change();
  } catch (const std::exception& error) {
    Report(failure, error);
  }
}

// Deletes the backup, and if that succeeds, also the mark that the account came from it.
core::Task<> DeleteBackupAndMark(std::vector<std::string> keys, std::string mark) {
  const core::Task<> deleted = BackupPrefs::DeleteKeys(keys);
  co_await deleted;
  Preferences::Delete(mark);
}

}  // namespace

Player::Player(std::string env, std::function<configuration::RecoverBackupConfig()> configuration)
    : _env(std::move(env)), _configuration(std::move(configuration)) {
  _accessToken = Preferences::GetText(AccessTokenKey());
  _publicId = Preferences::GetText(PublicIdKey());
}

void Player::Store(std::string accessToken, std::string publicId) {
  _accessToken = std::move(accessToken);
  _publicId = std::move(publicId);
  Preferences::SetText(AccessTokenKey(), _accessToken);
  Preferences::SetText(PublicIdKey(), _publicId);
  Preferences::Save();
}

void Player::Save(std::string accessToken, std::string publicId) {
  if (SharesToken() && accessToken != _accessToken)
    Preferences::SetInt(RestoredFromBackupKey(), kRestoredWithOwnToken);
  Store(std::move(accessToken), std::move(publicId));
  BackUp("account", {{AccessTokenKey(), _accessToken}, {PublicIdKey(), _publicId}});
}

void Player::SaveName(const std::string& name) { BackUp("name", {{NameKey(), name}}); }

void Player::SaveTrophies(int32_t trophies) {
  BackUp("trophies", {{TrophiesKey(), std::to_string(trophies)}});
}

void Player::SaveAfterRecoverAccount(std::string accessToken, std::string publicId, const std::string& name,
                                     int32_t trophies) {
  Save(std::move(accessToken), std::move(publicId));
  SaveName(name);
  SaveTrophies(trophies);
  SetRestoredFromBackup(false);
}

void Player::RestoreBackup(std::string accessToken, std::string publicId) {
  Store(std::move(accessToken), std::move(publicId));
  SetRestoredFromBackup(true);
}

void Player::ClearAccount() {
  Preferences::Delete(AccessTokenKey());
  Preferences::Delete(PublicIdKey());
  SetRestoredFromBackup(false);
}

void Player::ClearAccountAndBackup() {
  ClearAccount();
  const configuration::RecoverBackupConfig configuration = _configuration();
  if (configuration.Enabled || configuration.RemoveDataIfFeatureIsDisabled) DeleteBackup();
}

core::Task<Player::RecoverBackupData> Player::HasBackupToRecoverAsync() const {
  const std::vector<std::string> keys = BackupKeys();  // this object may be gone after the wait
  RecoverBackupData data;
  try {
    const platform::Texts texts = co_await BackupPrefs::GetStrings(keys);
    const auto text = [&](size_t key) {
      const auto found = texts.find(keys[key]);
      return found == texts.end() ? std::string() : found->second;
    };
    if (text(0).empty() || text(1).empty()) co_return data;
    data = {true, text(0), text(1), text(2).empty() ? "..." : text(2), 0, ""};
    data.Trophies = core::ParseNumber<int32_t>(text(3)).value_or(0);
  } catch (const std::exception& error) {
    Report("Error retrieving account from backup system", error);
    data.Error = error.what();
  }
  co_return data;
}

bool Player::IsRestoredFromBackup() const { return Preferences::GetInt(RestoredFromBackupKey()) != 0; }
bool Player::SharesToken() const { return Preferences::GetInt(RestoredFromBackupKey()) == kRestored; }

void Player::SetRestoredFromBackup(bool value) {
  Preferences::SetInt(RestoredFromBackupKey(), value ? kRestored : 0);
  Preferences::Save();
}

void Player::BackUp(const char* what, Entries entries) {
  const configuration::RecoverBackupConfig configuration = _configuration();
  if (configuration.Enabled) {
    After(std::string("Error saving ") + what + " on backup system", [entries = std::move(entries)] {
      platform::Texts texts;
      for (const auto& [key, value] : entries) texts[key] = value;
      return BackupPrefs::SetStrings(texts);
    });
  } else if (configuration.RemoveDataIfFeatureIsDisabled) {
    DeleteBackup();
  }
}

void Player::DeleteBackup() {
  After("Error deleting account on backup system",
        [keys = BackupKeys(), mark = RestoredFromBackupKey()] { return DeleteBackupAndMark(keys, mark); });
}

void Player::After(std::string failure, std::function<core::Task<>()> change) {
  _lastChange = Next(_lastChange, std::move(failure), std::move(change));
}

}  // namespace metagame
