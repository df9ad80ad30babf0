/*
 * Runs the account manager against a real HTTP service inside the test process, with two simulated
 * phones that share one back end but keep separate folders and secrets. The fixture points the
 * "platform" address at that service, and Start builds a platform on a phone, so calling it again
 * on the same phone is a restart of the game. Results arrive through callbacks or tasks while
 * RunUntil steps frames, so a test has to keep stepping until the state it expects is there.
 * Analytics go to one recorder for the whole fixture, and the counts therefore span restarts and
 * both phones. Two tests at the end work without a running platform, on the observability and
 * storage classes alone.
 */
#include "platform/accounts/platform_account_manager.h"

#include <httplib.h>

#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "backend/platform/platform_services.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/until.h"
#include "engine/device/secret_store.h"
#include "platform/api/recording_analytics.h"
#include "platform/api/recording_logger.h"
#include "platform/api/recording_telemetry.h"
#include "platform/orvane_platform_builder.h"

namespace platform {
namespace {

// Keeps secrets in memory. Setting them fails after `writesLeft` writes.
struct SmallSecretStore final : device::ISecretStore {
  std::map<std::string, std::string> kept;
  // Set uses up one unit per call. With 1, the first Set stores its secret and the second throws.
  int writesLeft = INT_MAX;

  void Set(const std::string& name, std::string_view secret) override {
    // The check comes before the assignment, so a failing Set leaves the earlier value of that
    // name in place.
    if (writesLeft-- <= 0) throw core::Error("the disk is full");
    kept[name] = secret;
  }
  std::optional<std::string> Get(const std::string& name) override {
    const auto found = kept.find(name);
    return found == kept.end() ? std::nullopt : std::optional(found->second);
  }
  std::vector<std::string> Names(std::string_view prefix) override {
    std::vector<std::string> names;
    for (const auto& [name, secret] : kept)
      if (name.starts_with(prefix)) names.push_back(name);
    return names;
  }
  void Delete(const std::string& name) override { kept.erase(name); }
  void DeleteAll(std::string_view prefix) override {
    std::erase_if(kept, [&](const auto& secret) { return secret.first.starts_with(prefix); });
  }
};

// Member order matters here. The mutex is declared before the service whose handler locks it, and
// the platform after the service it talks to, so destruction runs platform, service, mutex.
struct PlatformAccountManagerTest : core::EngineTest {
  struct Phone {  // an installed game with its own data folder
    std::filesystem::path folder;
    // Held by pointer so that the same secrets pass from one platform to the next when the game
    // restarts, and so that a test can alter them through a const Phone.
    std::shared_ptr<SmallSecretStore> secrets = std::make_shared<SmallSecretStore>();
  };
  Phone ana{core::Folders::Data() / "ana"}, ben{core::Folders::Data() / "ben"};

  // Read before the constructor body replaces the address, so that the destructor can put it back
  // for later tests.
  const core::Environment::Address usual = core::Environment::At("platform");
  const std::filesystem::path data = core::Folders::Data() / "backend";
  const backend::Controls controls{data / "controls.json"};
  const backend::Clock clock{controls};
  std::mutex answering;  // while it is locked, the service's answers wait
  // Port 0 leaves the choice of a free port to the system; the constructor asks the service which
  // one it got. The handler runs after a request has been routed and before its answer is written,
  // so holding the mutex delays the answer, not the work.
  const backend::HttpService service{"127.0.0.1", 0, [this](httplib::Server& server) {
                                       server.set_post_routing_handler(
                                           [this](auto&, auto&) { const std::scoped_lock wait(answering); });
                                       backend::AddPlatformServices(server, data, {}, controls, clock);
                                     }};
  std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  std::shared_ptr<IOrvanePlatform> platform;  // the running platform
  std::optional<PlatformAuthenticationResult> result;

  PlatformAccountManagerTest() {
    core::Environment::Set("platform", {"platform.localhost", service.Port()});
    // This file lies in the shared data folder, not in a phone's, so both phones present the same
    // Google Play Games identity, g-1001. The association conflict and the recovery tests depend
    // on that.
    WriteDeviceAccounts(R"({"GooglePlayGames":{"id":"g-1001","token":"test:g-1001","accessToken":"a1"}})");
  }
  ~PlatformAccountManagerTest() override { core::Environment::Set("platform", usual); }

  static void WriteDeviceAccounts(const std::string& text) {
    core::ReplaceFile(core::Folders::Data() / "device-accounts.json", text);
  }
  // ASSERT_TRUE needs a function returning void, so results are read separately by the callers
  // once the wait is over.
  static void RunUntil(const std::function<bool()>& reached) {
    ASSERT_TRUE(core::testing::Until(reached, [] { core::Frame::Step(0.1); }));
  }
  template <class T>
  static T Await(const core::Task<T>& task) {
    RunUntil([&] { return task.IsEnded(); });
    return task.Get();
  }

  // Ends the running platform and starts the game on a phone. Returns the account's id or the error's
  // message.
  std::string Start(const Phone& phone, bool isAuthenticated = true) {
    // The old platform is disposed of before a new one opens the same folder and secrets. The
    // result is cleared before Build, as an answer left from the previous start would end the wait
    // below at once.
    if (platform) platform->Dispose();
    result.reset();
    platform = OrvanePlatformBuilder({.ProjectId = "courtfall"}, phone.secrets)
                   .WithAnalytics("app", {.CustomAnalytics = analytics})
                   .WithCustomStoragePath(phone.folder)
                   .WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1})
                   .WithAuthenticationResultHandler([this](auto&, const auto& answer) { result = answer; })
                   .Build();
    RunUntil([&] { return result.has_value(); });
    // The outcome must match in both directions: a start expected to fail is also an error if it
    // yields a player.
    EXPECT_EQ(result->Player.has_value(), isAuthenticated) << (result->Error ? result->Error->Message : "");
    // The id is read from the platform, not from the result, so it is returned even when
    // authentication failed. The error's message appears only in the output of the failed
    // expectation above.
    return platform->Identification->Player.AccountId;
  }
  // An empty token selects the local switch, any other the remote one. The callback writes to a
  // local variable, so the wait must finish before this function returns.
  PlatformAuthenticationResult SwitchTo(const std::string& id, const std::string& token = {}) {
    std::optional<PlatformAuthenticationResult> answer;
    const auto keep = [&](const PlatformAuthenticationResult& told) { answer = told; };
    token.empty() ? platform->Account->SwitchToLocalAccount(id, keep)
                  : platform->Account->SwitchToRemoteAccount(id, token, keep);
    RunUntil([&] { return answer.has_value(); });
    return *answer;
  }
  // Matches by prefix, since an event is recorded as its name followed by its JSON.
  // "account-manager:SwitchAccount" therefore doesn't count "account-manager:FailSwitchAccount".
  int Count(std::string_view event) const {
    return static_cast<int>(
        std::ranges::count_if(analytics->Events, [&](const auto& sent) { return sent.starts_with(event); }));
  }
};

constexpr auto Games = ProviderType::GooglePlayGames;

TEST_F(PlatformAccountManagerTest, AProviderLeadsASecondDeviceToTheAccount) {
  const std::string anas = Start(ana);
  ASSERT_FALSE(Await(platform->Account->AssociateAccountWithProvider(Games)).Error);
  EXPECT_TRUE(platform->Account->IsAssociated(Games));
  EXPECT_EQ(Await(platform->Account->LoadAssociatedProviders()).Value, std::vector{Games});

  // Ben's phone gets an account of its own first; the provider identity it presents already
  // belongs to Ana's.
  const std::string bens = Start(ben);
  ASSERT_NE(bens, anas);
  const auto refusal = Await(platform->Account->AssociateAccountWithProvider(Games));
  ASSERT_TRUE(refusal.Error);
  EXPECT_EQ(refusal.Error->ErrorType,
            AccountAssociationErrorType::ProviderAlreadyAssociatedWithAnotherAccount);
  EXPECT_EQ(refusal.Error->AlreadyAssociatedAccountId, anas);

  const auto recovered = Await(platform->Account->RecoverAccountFromProvider(Games));
  ASSERT_TRUE(recovered.Value) << recovered.Error->Message;
  EXPECT_EQ(recovered.Value->AccountId, anas);
  EXPECT_TRUE(platform->Account->IsLogged(Games));
  // Waits instead of checking once, because the events may be recorded some frames after the
  // recovery has ended.
  RunUntil([&] { return Count("ChangeAccountId") == 2; });
  EXPECT_TRUE(std::ranges::any_of(analytics->Events, [](const std::string& event) {
    return event.find(R"("isEphemeralAccountIdDiscard":"true")") != std::string::npos;
  }));

  // The restarts show that Ben's phone saved the recovered account and that Ana's still opens the
  // same one.
  EXPECT_EQ(Start(ben), anas);
  EXPECT_EQ(Start(ana), anas);
}

TEST_F(PlatformAccountManagerTest, WhoeverStartsOfflineIsAuthenticatedOnceTheServiceIsThere) {
  const std::string id = Start(ana);
  // The fixture's own service address, kept so that the phone can come back online later in the
  // test.
  const core::Environment::Address there = core::Environment::At("platform");
  // Port 1 stands for an unreachable service. The start must fail to authenticate yet still show
  // the id stored on the phone.
  core::Environment::Set("platform", {"platform.localhost", 1});
  EXPECT_EQ(Start(ana, false), id);
  core::Environment::Set("platform", there);
  // Nothing here calls Authenticate, so the manager has to try again by itself as frames pass.
  RunUntil([&] { return platform->Account->IsAuthenticated(); });
}

TEST_F(PlatformAccountManagerTest, AnUnlinkedProviderLeadsNowhere) {
  Start(ana);
  ASSERT_FALSE(Await(platform->Account->AssociateAccountWithProvider(Games)).Error);
  ASSERT_FALSE(Await(platform->Account->DisassociateAccountFromProvider(Games)).Error);
  EXPECT_FALSE(platform->Account->IsAssociated(Games));

  const std::string bens = Start(ben);
  const auto recovery = Await(platform->Account->RecoverAccountFromProvider(Games));
  ASSERT_TRUE(recovery.Error);
  EXPECT_EQ(recovery.Error->ErrorType, AccountRecoveryErrorType::NoAccountFound);
  EXPECT_NE(analytics->Events.back().find(R"("errorCode":"1003")"), std::string::npos);
  // A failed recovery must leave the phone on the account it had.
  EXPECT_EQ(platform->Identification->Player.AccountId, bens);

  // With no device entry for the provider, the login itself fails. That is reported differently
  // from the case above, where the login works but leads to no account.
  WriteDeviceAccounts("{}");
  EXPECT_EQ(Await(platform->Account->RecoverAccountFromProvider(ProviderType::Facebook)).Error->ErrorType,
            AccountRecoveryErrorType::LoginWithProviderFailed);
}

TEST_F(PlatformAccountManagerTest, AWipedBackEndLocksNobodyOut) {
  const std::string id = Start(ana);
  // The service keeps running while its account folder disappears; the phone still has its id and
  // secrets, and must get back in under the same id.
  std::filesystem::remove_all(data / "accounts");
  EXPECT_EQ(Start(ana), id);
}

TEST_F(PlatformAccountManagerTest, AProviderLeadsBackAfterSecretsAreLost) {
  const std::string id = Start(ana);
  ASSERT_FALSE(Await(platform->Account->AssociateAccountWithProvider(Games)).Error);
  // The service still knows the account here, but the phone can no longer prove that it owns it.
  // The start keeps the id and fails to authenticate until the provider recovers the account.
  ana.secrets->kept.clear();
  EXPECT_EQ(Start(ana, false), id);
  ASSERT_TRUE(Await(platform->Account->RecoverAccountFromProvider(Games)).Value);
  RunUntil([&] { return platform->Account->IsAuthenticated(); });
  // A last restart shows that the recovery also saved new secrets.
  EXPECT_EQ(Start(ana), id);
}

// Whether the game is killed or the disk is full, only the number of completed writes matters.
TEST_F(PlatformAccountManagerTest, AnAccountSurvivesAStopWhileItIsSaved) {
  // Each pass uses a fresh phone and stops saving after 0, 1 or 2 writes. With 0 the first Set
  // throws and the start isn't authenticated; from 1 on it is, even if a later write fails.
  for (int writes = 0; writes < 3; ++writes) {
    const Phone phone{core::Folders::Data() / ("stopped after " + std::to_string(writes))};
    phone.secrets->writesLeft = writes;
    const std::string id = Start(phone, writes > 0);
    phone.secrets->writesLeft = INT_MAX;
    // Restarts twice: the first must cope with the half-saved state, the second with whatever the
    // first one saved.
    EXPECT_EQ(Start(phone), id) << writes;
    EXPECT_EQ(Start(phone), id) << writes;
  }
}

TEST_F(PlatformAccountManagerTest, SwitchesAmongAccounts) {
  const std::string first = Start(ana), second = "7c9e6679-7425-40de-944b-e07fc1f90ae7";
  // Taken while the first account is active, for use on Ben's phone at the end.
  const std::string token = platform->Account->Account()->SecurityToken;
  ASSERT_FALSE(Await(platform->Account->AssociateAccountWithProvider(Games)).Error);
  EXPECT_EQ(SwitchTo(first).Player->AccountId, first);  // already active
  EXPECT_EQ(Count("account-manager:SwitchAccount"), 0);

  int refused = 0;
  {
    // Holding back the answers keeps the first switch unfinished, so the second one is sure to
    // meet it. The 409 is checked without stepping a frame, so the refusal must come at once. The
    // lock has to be released before the wait below, or the switch could not complete.
    const std::scoped_lock wait(answering);
    platform->Account->SwitchToLocalAccount(second);
    platform->Account->SwitchToLocalAccount(first, [&](const auto& answer) { refused = answer.Error->Code; });
    EXPECT_EQ(refused, 409);
  }
  RunUntil([&] { return Count("account-manager:SwitchAccount") == 1; });
  EXPECT_EQ(platform->Identification->Player.AccountId, second);
  // Associations belong to the account, not to the phone: only the first account was linked.
  EXPECT_FALSE(platform->Account->IsAssociated(Games));

  EXPECT_EQ(SwitchTo(first).Player->AccountId, first);
  // A rejected token must not cost the player the session that is already running.
  EXPECT_EQ(SwitchTo(second, "a wrong token").Error->Code, 401);
  EXPECT_TRUE(platform->Account->IsAuthenticated());
  EXPECT_EQ(SwitchTo(" ").Error->Code, 400);

  Start(ben);
  // Ben's phone has no secrets for this account, so the token is needed once; the restart after it
  // shows that the account was saved.
  EXPECT_EQ(SwitchTo(first, token).Player->AccountId, first);
  EXPECT_EQ(Start(ben), first);
}

TEST_F(PlatformAccountManagerTest, AnAccountIsCreatedFirstAndThenAuthenticated) {
  ana.secrets = std::make_shared<SmallSecretStore>();
  // Built by hand because Start waits for an authentication result, which doesn't come by itself
  // when automatic authentication is off.
  platform = OrvanePlatformBuilder({.ProjectId = "courtfall"}, ana.secrets)
                 .WithAnalytics("app", {.CustomAnalytics = analytics})
                 .WithCustomStoragePath(ana.folder)
                 .WithAccountManagerOptions({.DisableAutomaticAuthentication = true})
                 .Build();
  PlatformAccountManager& account = *platform->Account;
  const std::string first = platform->Identification->Player.AccountId,
                    second = "7c9e6679-7425-40de-944b-e07fc1f90ae7";
  const auto keep = [this](const PlatformAuthenticationResult& answer) { result = answer; };
  account.Authenticate(keep);
  // The refusal comes within the call, with no frame stepped. An id exists already at this point,
  // but no account is stored until Create.
  ASSERT_TRUE(result && result->Error);
  EXPECT_EQ(result->Error->Code, 400);
  EXPECT_EQ(Count("account-manager:FailAuthenticate"), 1) << analytics->Events.back();
  EXPECT_TRUE(account.ListStoredAccountsIdentifiers().empty());

  using Step = void (PlatformAccountManager::*)(PlatformAccountManager::Callback);
  for (const Step step :
       {Step(&PlatformAccountManager::Create), Step(&PlatformAccountManager::Authenticate)}) {
    // Cleared for each step, or the earlier answer would satisfy the wait.
    result.reset();
    (account.*step)(keep);
    RunUntil([&] { return result.has_value(); });
    ASSERT_TRUE(result->Player) << result->Error->Message;
    EXPECT_EQ(result->Player->AccountId, first);
  }
  ASSERT_FALSE(Await(account.AssociateAccountWithProvider(Games)).Error);
  SwitchTo(second);
  const std::vector<std::string> ids = account.ListStoredAccountsIdentifiers();
  // Compared as sets, so the order of the listed ids doesn't matter.
  EXPECT_EQ(std::set(ids.begin(), ids.end()), (std::set{first, second}));
}

TEST(AccountManagerObservabilityTest, CountsFromTheStartAndTellsAnalyticsLater) {
  RecordingTelemetry telemetry;
  AccountManagerObservability observability(telemetry);
  const AccountAssociationError taken{
      AccountAssociationErrorType::ProviderAlreadyAssociatedWithAnotherAccount, "taken", "b"};
  // Recorded before analytics are attached, so it appears in the telemetry but not among the
  // events: three entries are counted and two events told.
  observability.RecordAssociationFailure(Games, taken, "a");
  const auto analytics = std::make_shared<RecordingAnalytics>();
  observability.SetAnalytics(analytics);
  // Empty ids are left out of the event. The call takes the new id before the old one, while the
  // event lists the old one first.
  observability.RecordAccountSwitchFailed(409, AccountSwitchSource::Local, "", "");
  observability.RecordAccountSwitchFailed(409, AccountSwitchSource::Local, "new", "old");

  const std::string name = "orvane.platform.sdk.account_manager.";
  const Tags tags{{"source", "Local"}, {"status_code", "409"}};
  const std::vector<RecordingTelemetry::Entry> counted{
      {name + "provider_association_failures",
       1,
       {{"provider", "googleplay"}, {"error_code", "1103"}, {"error_message", "taken"}}},
      {name + "authentication.account_switch_failures", 1, tags},
      {name + "authentication.account_switch_failures", 1, tags}};
  EXPECT_EQ(telemetry.Entries, counted);
  const std::vector<std::string> told{
      R"(account-manager:FailSwitchAccount {"statusCode":"409","source":"Local"})",
      R"(account-manager:FailSwitchAccount {"statusCode":"409","source":"Local","oldAccountId":"old","newAccountId":"new"})"};
  EXPECT_EQ(analytics->Events, told);
}

TEST_F(PlatformAccountManagerTest, TakesInTheFilesOfEarlierVersionsOnce) {
  const auto secrets = std::make_shared<SmallSecretStore>();
  const auto logger = std::make_shared<RecordingLogger>();
  const AccountStorage storage(secrets, "courtfall:production", logger);
  const auto file = ana.folder / "platform_account_manager.json";
  std::filesystem::create_directories(ana.folder);
  // Runs one import with its own telemetry, which must hold exactly one entry, and returns the
  // value of that entry's first tag. A null text writes no file, so the import runs on the folder
  // as it stands.
  const auto takeIn = [&](const char* text) {
    RecordingTelemetry telemetry;
    if (text) core::ReplaceFile(file, text);
    storage.ImportLegacyFiles(ana.folder, telemetry);
    EXPECT_EQ(telemetry.Entries.size(), 1u);
    return telemetry.Entries.at(0).tags.begin()->second;
  };
  EXPECT_EQ(takeIn(nullptr), "true");
  // Text cut off in the middle, JSON null and a blank id each report a different value, so the
  // causes can be told apart.
  EXPECT_EQ(takeIn("{\"id\""), "parse_legacy_account_file");
  EXPECT_EQ(takeIn("null"), "null_account_data");
  EXPECT_EQ(takeIn(R"({"id":" "})"), "empty_account_id");
  EXPECT_TRUE(std::filesystem::exists(file));  // kept, as a later version may be able to read it

  // The provider's file is imported along with the account's and stored under that account's id,
  // a-1.
  core::ReplaceFile(ana.folder / "platform_dummy_provider.json", R"({"Id":"ana@x.org","Token":"t"})");
  EXPECT_EQ(takeIn(R"({"id":"a-1","securityToken":"old"})"), "false");
  EXPECT_EQ(storage.Load("a-1")->SecurityToken, "old");
  EXPECT_EQ(storage.GetProviderStorage("a-1", ProviderType::Dummy).Load()->Id, "ana@x.org");
  EXPECT_TRUE(std::filesystem::is_empty(ana.folder));  // the file contained the token unencrypted
  // The file turns up again with another token. The stored account wins, so its token stays "old".
  EXPECT_EQ(takeIn(R"({"id":"a-1","securityToken":"older"})"), "false");
  EXPECT_EQ(storage.Load("a-1")->SecurityToken, "old");
}

}  // namespace
}  // namespace platform
