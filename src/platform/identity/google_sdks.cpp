#include "platform/identity/google_sdks.h"

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/saved_file.h"
#include "foundation/security/crypto.h"
#include "platform/identity/device_accounts.h"

namespace platform {

namespace {

// Signs the player in without asking, as long as device-accounts.json has their account. Their achievements
// and events are in play-games.json:
//   {"<player>": {"achievements": {"<id>": percent}, "events": [{"name", …}]}}
class DevicePlayGames final : public IPlayGames {
 public:
  bool IsAvailable() const override { return !Account().Id.empty(); }
  core::Task<PlayGamesSignInStatus> Authenticate() override { return ManuallyAuthenticate(); }
  core::Task<PlayGamesSignInStatus> ManuallyAuthenticate() override {
    const DeviceAccount account = Account();
    if (account.Succeeds()) std::tie(_userId, _userName) = std::tie(account.Id, account.Name);
    if (account.Succeeds()) co_return PlayGamesSignInStatus::Success;
    co_return account.Next == "cancel" ? PlayGamesSignInStatus::Canceled
                                       : PlayGamesSignInStatus::InternalError;
  }
  bool IsAuthenticated() const override { return !_userId.empty(); }
  std::string UserId() const override { return _userId; }
  std::string UserName() const override { return _userName; }
  core::Task<std::string> RequestServerSideAccess(const std::vector<PlayGamesAuthScope>&) override {
    const DeviceAccount account = Account();
    if (account.Id != _userId) co_return std::string();
    co_return json::Write(json::Object({{"token", account.Token},
                                        {"accessToken", account.AccessToken},
                                        {"number", foundation::RandomHex(8)}}));
  }

  core::Task<std::vector<PlayGamesAchievement>> LoadAchievements() override {
    std::vector<PlayGamesAchievement> achievements;
    const json::Value player = Read()[_userId], known = player["achievements"];
    if (known.IsObject())
      for (const auto& [id, percent] : known.Members())
        achievements.push_back({id, percent.Real(), percent.Real() >= 100});
    co_return achievements;
  }
  core::Task<bool> UnlockAchievement(const std::string& id) override { return SetStepsAtLeast(id, 1, 1); }
  core::Task<bool> SetStepsAtLeast(const std::string& id, int32_t steps, int32_t allSteps) override {
    json::Value player = Player(), achievements = player["achievements"];
    const json::Value before = achievements[id];
    const double percent = 100.0 * steps / allSteps;
    achievements.Set(id, before.IsNumber() ? std::max(percent, before.Real()) : percent);
    player.Set("achievements", achievements);
    Write(player);
    return core::Task<bool>::Completed(true);
  }
  void RecordEvent(const std::string& name, const json::Value& properties) override {
    constexpr size_t most = 100;
    json::Value player = Player(), events = json::Array();
    const json::Value before = player["events"];
    for (size_t i = before.Size() < most ? 0 : before.Size() - most + 1; i < before.Size(); ++i)
      events.Add(before.Items()[i]);
    events.Add(json::Object({{"name", name}, {"properties", properties}}));
    player.Set("events", events);
    Write(player);
  }

 private:
  static std::filesystem::path File() { return core::Folders::Data() / "play-games.json"; }
  static json::Value Read() {
    json::Value players = json::Object();
    core::ReadSavedFile(File(), [&](const json::Value& kept) {
      kept.Members();
      players = kept;
    });
    return players;
  }
  json::Value Player() const {
    const json::Value player = Read()[_userId];
    return player.IsObject() ? player
                             : json::Object({{"achievements", json::Object()}, {"events", json::Array()}});
  }
  void Write(json::Value player) const {
    json::Value players = Read();
    players.Set(_userId, std::move(player));
    core::ReplaceFile(File(), json::Write(players, 2));
  }
  static DeviceAccount Account() { return ReadDeviceAccount("GooglePlayGames"); }

  std::string _userId, _userName;
};

class DeviceGoogleSignIn final : public IGoogleSignIn {
 public:
  bool Initialize() override { return !ReadDeviceAccount("SignInWithGoogle").Id.empty(); }
  core::Task<AccountResult<GoogleAccount, std::string>> SignIn() override {
    const DeviceAccount account = ReadDeviceAccount("SignInWithGoogle");
    _isSignedIn = account.Succeeds();
    if (!_isSignedIn) co_return account.Error();
    co_return GoogleAccount{account.Id, account.Token};
  }
  core::Task<std::optional<std::string>> SignOut() override {
    _isSignedIn = false;
    co_return std::nullopt;
  }
  bool IsSignedIn() const override { return _isSignedIn; }
  std::string AccessToken() const override {
    return _isSignedIn ? ReadDeviceAccount("SignInWithGoogle").AccessToken : "";
  }

 private:
  bool _isSignedIn = false;
};

}  // namespace

std::shared_ptr<IPlayGames> MakePlayGames() { return std::make_shared<DevicePlayGames>(); }
std::shared_ptr<IGoogleSignIn> MakeGoogleSignIn() { return std::make_shared<DeviceGoogleSignIn>(); }

}  // namespace platform
