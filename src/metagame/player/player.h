#pragma once

#include "configuration/client_config.h"
#include "engine/core/task.h"

namespace metagame {

// The player of this installation: the credentials for one environment's back end, and their copy in the
// device's backup. Changes to the backup happen in the order of the calls; their failures are only logged.
class Player {
 public:
  struct RecoverBackupData {
    bool HasBackup = false;
    std::string AccessToken, PublicId, Name;
    int32_t Trophies = 0;
    std::string Error;  // why the backup can't be read

    bool HasError() const { return !Error.empty(); }
  };

  // `configuration` is called for each backup, as operators may change it while the game runs.
  Player(std::string env, std::function<configuration::RecoverBackupConfig()> configuration);
  // For matches without a login: stores nothing until Save.
  Player(std::string env, std::string accessToken, std::string publicId)
      : _env(std::move(env)), _accessToken(std::move(accessToken)), _publicId(std::move(publicId)) {}

  const std::string& Env() const { return _env; }
  const std::string& AccessToken() const { return _accessToken; }
  const std::string& PublicId() const { return _publicId; }
  bool HasServerAccount() const { return !_publicId.empty(); }

  void Save(std::string accessToken, std::string publicId);
  void SaveName(const std::string& name);
  void SaveTrophies(int32_t trophies);
  // For an account that was recovered through a login provider.
  void SaveAfterRecoverAccount(std::string accessToken, std::string publicId, const std::string& name,
                               int32_t trophies);
  void RestoreBackup(std::string accessToken, std::string publicId);

  // Forgets the account from the next start on. Until then this object still returns it.
  void ClearAccount();
  void ClearAccountAndBackup();

  core::Task<RecoverBackupData> HasBackupToRecoverAsync() const;
  bool IsRestoredFromBackup() const;
  // Whether the device from which the backup comes uses the same token. The next login brings a new one.
  bool SharesToken() const;
  void SetRestoredFromBackup(bool value);

 private:
  using Entries = std::vector<std::pair<std::string, std::string>>;

  std::string AccessTokenKey() const { return _env + "_accessToken"; }
  std::string PublicIdKey() const { return _env + "_publicId"; }
  std::string NameKey() const { return _env + "_name"; }
  std::string TrophiesKey() const { return _env + "_trophies"; }
  std::string RestoredFromBackupKey() const { return "_restoredFromBackup" + _env; }
  std::vector<std::string> BackupKeys() const {
    return {AccessTokenKey(), PublicIdKey(), NameKey(), TrophiesKey()};
  }

  void Store(std::string accessToken, std::string publicId);
  void BackUp(const char* what, Entries entries);
  void DeleteBackup();
  void After(std::string failure, std::function<core::Task<>()> change);

  std::string _env, _accessToken, _publicId;
  std::function<configuration::RecoverBackupConfig()> _configuration = [] {
    return configuration::RecoverBackupConfig{.Enabled = false, .RemoveDataIfFeatureIsDisabled = false};
  };
  core::Task<> _lastChange = core::Task<>::Completed();  // of the backup
};

}  // namespace metagame
