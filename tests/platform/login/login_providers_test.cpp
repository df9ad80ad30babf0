#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/device/secret_store.h"
#include "foundation/security/crypto.h"
#include "platform/api/recording_logger.h"
#include "platform/api/recording_networking.h"
#include "platform/login/facebook_provider.h"
#include "platform/login/google_play_games_provider.h"
#include "platform/login/google_sign_in_provider.h"
#include "platform/login/login_controller.h"
#include "platform/login/simple_login_providers.h"

namespace platform {
namespace {

// A sign-in library that answers when the test says so, on its own thread.
struct SlowGoogleSignIn final : IGoogleSignIn {
  // SignIn replaces this source on each call, while the sign-out source stays the same for the
  // whole test.
  core::CompletionSource<AccountResult<GoogleAccount, std::string>> signIn;
  core::CompletionSource<std::optional<std::string>> signOut;
  int signIns = 0;
  bool isSignedIn = false;

  bool Initialize() override { return true; }
  core::Task<AccountResult<GoogleAccount, std::string>> SignIn() override {
    ++signIns;
    // Each sign-in gets a source of its own, so the answer for g-2 can't end up in the task that
    // already ended with g-1.
    signIn = {};
    return signIn.GetTask();
  }
  core::Task<std::optional<std::string>> SignOut() override { return signOut.GetTask(); }
  bool IsSignedIn() const override { return isSignedIn; }
  std::string AccessToken() const override { return {}; }

  void Answer(const GoogleAccount& account) {
    // Set before the task completes, so whoever reacts to the answer already sees a signed-in
    // library.
    isSignedIn = true;
    // The join makes the captured references safe to use and guarantees that the answer has been
    // given before the frame is stepped.
    std::thread([&] { signIn.Complete(account); }).join();
    core::Frame::Step(0.1);
  }
};

// The claims are the middle one of three parts separated by dots, and the signature after the last
// dot is left empty. The test thus controls what a provider reads from the token, such as `sub`
// and `exp`.
std::string MakeJWT(const std::string& claims) { return "e30." + foundation::ToBase64(claims) + "."; }

struct LoginProvidersTest : core::EngineTest {
  const std::shared_ptr<RecordingLogger> logger = std::make_shared<RecordingLogger>();

  // Replaces the whole file, so accounts written by an earlier call are gone. The keys are
  // provider names, each with the account that this provider finds on the device.
  static void WriteDeviceAccounts(const std::string& text) {
    core::ReplaceFile(core::Folders::Data() / "device-accounts.json", text);
  }
  std::shared_ptr<GoogleSignInProvider> Google(std::shared_ptr<IGoogleSignIn> library) {
    return core::Make<GoogleSignInProvider>(logger->Extend(), std::move(library));
  }
};

TEST_F(LoginProvidersTest, AGoogleLoginLastsAsLongAsItsToken) {
  const auto library = std::make_shared<SlowGoogleSignIn>();
  const auto google = Google(library);
  auto login = google->Login();
  // A second login doesn't join the first one. It ends at once with an error and leaves the first
  // one waiting.
  EXPECT_EQ(google->Login().Get().Error, "Login already in progress");
  // `exp` counts seconds since 1970, so 1000 is less than 17 minutes after that and the token is
  // expired on arrival. The login still succeeds with it; the expiry matters only to the next one.
  library->Answer({"g-1", MakeJWT(R"({"sub":"s-1","exp":1000})")});
  ASSERT_TRUE(login.Get().Value);
  EXPECT_EQ(login.Get().Value->Id, "s-1");  // the id from the token

  login = google->Login();  // the token has long expired
  EXPECT_EQ(library->signIns, 1) << "before the sign-out was done";
  // The provider has to sign out before it signs in again, so the library must look signed out by
  // the time the sign-out task completes.
  library->isSignedIn = false;
  library->signOut.Complete(std::nullopt);
  // The second SignIn must have happened by now. Had it come after this answer, it would have
  // replaced the completed source and the login would never end.
  library->Answer({"g-2", MakeJWT(R"({"sub":"s-2"})")});
  EXPECT_EQ(library->signIns, 2);
  EXPECT_EQ(google->GetUserId(), "s-2");

  // The second token has no `exp`, so it is reused and the library isn't asked a third time.
  EXPECT_EQ(google->Login().Get().Value->Id, "s-2");
  EXPECT_EQ(library->signIns, 2);
}

TEST_F(LoginProvidersTest, ThereIsAnAccessTokenOnlyWhileSomebodyIsSignedIn) {
  WriteDeviceAccounts(R"({"SignInWithGoogle":{"id":"s-1","accessToken":"a1"}})");
  const auto library = MakeGoogleSignIn();
  // The file already holds a1, but the token is withheld until SignIn was called.
  EXPECT_EQ(library->AccessToken(), "");
  library->SignIn().Forget();
  EXPECT_EQ(library->AccessToken(), "a1");
  library->SignOut().Forget();
  EXPECT_EQ(library->AccessToken(), "");
}

TEST_F(LoginProvidersTest, OnlyAFreshLoginBringsAnAccessToken) {
  const auto networking = std::make_shared<RecordingNetworking>();
  const auto identification = std::make_shared<Identification>();
  const std::string jwt = MakeJWT(R"({"sub":"g-1"})");
  networking->Answer.RawData = json::Write(json::Object({{"token", jwt}, {"accessToken", "a1"}}));
  WriteDeviceAccounts(R"({"GooglePlayGames":{"id":"g-1"}})");
  // The provider logs to a logger of its own, so LastFields can't be overwritten by what the
  // controller logs.
  const auto ownLogger = std::make_shared<RecordingLogger>();
  const auto games = core::Make<GooglePlayGamesProvider>(
      ownLogger, MakePlayGames(), core::Make<GooglePlayGamesTokenExchanger>(networking, identification));
  LoginController controller(networking, identification, logger->Extend(), {{games->Type, games}});

  const auto fresh = controller.Login(games->Type);
  core::Frame::Step(0.1);
  EXPECT_EQ(fresh.Get().Value->AccessToken, "a1");
  EXPECT_EQ(ownLogger->LastFields["metadata"], "null");
  // No frame is stepped here: the controller answers from the login it already has, with the same
  // token but without the access token, and the request count stays at 1.
  const auto reused = controller.Login(games->Type);
  EXPECT_EQ(reused.Get().Value->Token, jwt);
  EXPECT_FALSE(reused.Get().Value->AccessToken);
  EXPECT_EQ(networking->Requests.size(), 1u);

  // Calling the provider directly goes to the server again, which is why a2 arrives. The metadata
  // object is logged as flat text, with its entries in order and the number without quotes.
  networking->Answer.RawData = R"({"token":"t","accessToken":"a2","metadata":{"scope":"email","age":20}})";
  const auto again = games->Login();
  core::Frame::Step(0.1);
  EXPECT_EQ(again.Get().Value->AccessToken, "a2");
  EXPECT_EQ(ownLogger->LastFields["metadata"], "scope:email, age:20");

  EXPECT_EQ(controller.Login(ProviderType::Test).Get().Error->Message, "Unable to retrieve provider. ");
}

TEST_F(LoginProvidersTest, FacebookTellsWhyNobodyIsLoggedIn) {
  // Reports the status as soon as somebody listens, so the login never waits for a player's
  // decision.
  struct Tracking final : ITrackingTransparency {
    // AdvertisementId returns a reference, so the string behind it must live as long as the
    // object.
    std::string none;
    TrackingTransparencyStatus Status() const override { return {}; }
    const std::string& AdvertisementId() const override { return none; }
    void OnStatusResolved(Listener listener) override { listener(TrackingTransparencyStatus::Denied); }
  };
  const auto facebook =
      core::Make<FacebookProvider>(logger->Extend(), std::make_shared<Tracking>(),
                                   core::Make<Facebook>(logger->Extend()), FacebookOptions());
  EXPECT_EQ(facebook->Login().Get().Error, "Nobody is signed in on this device");
  WriteDeviceAccounts(R"({"Facebook":{"id":"f-1","next":"cancel"}})");
  EXPECT_EQ(facebook->Login().Get().Error, "Login process was cancelled");
  EXPECT_FALSE(facebook->IsLogged());
  WriteDeviceAccounts(R"({"Facebook":{"id":"f-1","token":"test:f-1"}})");
  EXPECT_EQ(facebook->Login().Get().Value->Token, "test:f-1");
  EXPECT_TRUE(facebook->Logout());
  EXPECT_FALSE(facebook->IsLogged());
  // The logout ends the session but keeps the id of the last user.
  EXPECT_EQ(facebook->GetUserId(), "f-1");
}

// Such an account could be stored, but then the platform wouldn't start with it any more.
TEST_F(LoginProvidersTest, AnAccountWithAnInvalidIdIsRefused) {
  const auto networking = std::make_shared<RecordingNetworking>();
  const auto provider = core::Make<TestProvider>();
  LoginController controller(networking, std::make_shared<Identification>(), logger->Extend(),
                             {{provider->Type, provider}});
  // Sends one account id through a server answer and returns either the error message or the id
  // that got through, so both outcomes can be compared as text.
  const auto ask = [&](const std::string& id) {
    networking->Answer.RawData =
        json::Write(json::Object({{"account", json::Object({{"id", id}})}, {"providers", json::Array()}}));
    const auto answer = controller.GetAccount(provider->Type);
    core::Frame::Step(0.1);
    return answer.Get().Error ? answer.Get().Error->Message : answer.Get().Value->Account.Id;
  };
  EXPECT_EQ(ask("7"), "Failed to deserialize the server response. Error=there is no account");
  EXPECT_EQ(ask("7c9e6679-7425-40de-944b-e07fc1f90ae7"), "7c9e6679-7425-40de-944b-e07fc1f90ae7");
}

TEST_F(LoginProvidersTest, AnEmailAddressIsKeptUntilTheLogout) {
  std::filesystem::create_directories(core::Folders::Data() / "device");
  // All the providers below share this storage, so making a new one is like starting the game
  // again.
  const ProviderStorage storage{device::MakeSecretStore(core::Folders::Data() / "device"), "dummy"};
  int asked = 0;
  // Captured by reference: while it is empty the question counts as canceled, and once it is set
  // the next question is answered with it.
  std::optional<std::string> typed;
  const AskForEmail ask = [&](const std::string&) {
    ++asked;
    return core::Task<std::optional<std::string>>::Completed(typed);
  };
  EXPECT_EQ(core::Make<DummyProvider>(storage, ask)->Login().Get().Error, "Canceled");
  typed = "ana@x.org";
  EXPECT_EQ(core::Make<DummyProvider>(storage, ask)->Login().Get().Value->Id, typed);
  const auto later = core::Make<DummyProvider>(storage, ask);
  EXPECT_EQ(later->Login().Get().Value->Id, typed);
  // The canceled login stored nothing, so the second provider asked again. The third found the
  // stored address: 1 + 1 + 0 = 2.
  EXPECT_EQ(asked, 2);
  later->Logout();
  EXPECT_FALSE(core::Make<DummyProvider>(storage, ask)->IsLogged());
}

}  // namespace
}  // namespace platform
