#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "backend/clubs/clubs.h"
#include "backend/friends.h"
#include "backend/matches/match_results.h"
#include "backend/player_index.h"
#include "backend/wallet.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_test.h"
#include "foundation/security/unique_id.h"
#include "protos/match_ended.pb.h"

namespace backend {
namespace {

constexpr int kPeople = 8;

// Changes pairs of players, and clubs, until the process is killed in the middle of a change.
class KilledBackEndTest : public core::EngineTest {
 protected:
  std::unique_ptr<Services> Start() const {
    return std::make_unique<Services>(core::Folders::Data(), core::Folders::Content() / "metagame", "");
  }

  [[noreturn]] void LiveUntilKilled(uint32_t seed) const {
    std::mt19937 random(seed);
    std::atomic<bool> lives = false;
    std::thread([&lives, pause = std::chrono::microseconds(random() % 30'000)] {
      for (int i = 0; i < 10'000 && !lives; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
      std::this_thread::sleep_for(pause);
      kill(getpid(), SIGKILL);
    }).detach();
    const auto services = Start();
    for (uint32_t number = 0;; ++number) {
      const std::string a = people[random() % kPeople], b = people[random() % kPeople];
      if (a == b) continue;
      services->ChangeInBatch([&] {
        Act(*services, random() % 4, *services->players.Find(a), *services->players.Find(b),
            std::to_string(seed) + "/" + std::to_string(number));
        return true;
      });
      if (random() % 4 == 0) core::DispatchQueue::Run();
      lives = true;
    }
  }

  static void Act(Services& services, uint32_t deed, Player& one, Player& other, const std::string& matchId) {
    if (deed == 0) {
      const bool areFriends = FriendsOf(one).Remove(other.id);
      if (areFriends) return static_cast<void>(FriendsOf(other).Remove(one.id));
      FriendsOf(one).Add(other.id);
      FriendsOf(other).Add(one.id);
    } else if (deed == 1) {
      Clubs clubs(services);
      clubs.Leave(one);
      if (auto club = clubs.Of(other)) return clubs.Join(*club, one);
      metagame::Club club;
      club.Id = foundation::UniqueId::Generate().ToString();
      clubs.Join(club, one);
    } else if (deed == 2) {
      Wallet(one).Pay("pearls", 1);
      Wallet(other).Add("pearls", 1);
    } else {
      protos::MatchEndedArg match;
      match.set_matchid(matchId);
      match.add_winnerteam()->set_publicid(one.id);
      match.add_loserteam()->set_publicid(other.id);
      match.mutable_winnerteam(0)->set_tourid("Tour1");
      match.mutable_loserteam(0)->set_tourid("Tour1");
      RecordMatch(services, match);
    }
  }

  // Checks everything on which two documents must agree.
  void ExpectNothingHalfDone() const {
    const auto services = Start();
    services->Change([&] {
      int64_t pearls = 0, wins = 0, losses = 0, trophies = 0;
      for (const std::string& id : people) {
        Player& player = *services->players.Find(id);
        pearls += Wallet(player).Balance("pearls");
        trophies += Wallet(player).Balance("trophies");
        wins += player.data["numberOfWins"].Int();
        losses += player.data["numberOfLosses"].Int();
        for (const std::string& other : FriendsOf(player).All())
          EXPECT_TRUE(FriendsOf(*services->players.Find(other)).Has(id));
        const std::string club = ClubIdOf(player);
        const std::string members = json::Write(services->clubs.Find(club)["members"]);
        EXPECT_TRUE(club.empty() || members.find(id) != std::string::npos) << "the player can't join another";
      }
      EXPECT_EQ(pearls, kPeople * 1000);
      EXPECT_EQ(wins, losses);
      EXPECT_EQ(services->players.Index().Total(kTrophyBoard), trophies);
      for (const std::string& id : services->clubs.Ids()) {
        const json::Value members = services->clubs.Find(id)["members"];
        EXPECT_GT(members.Size(), 0u);
        for (const json::Value& member : members.Items())
          EXPECT_EQ(ClubIdOf(*services->players.Find(member["publicId"].Text())), id);
      }
      return true;
    });
  }

  std::vector<std::string> people;
};

TEST_F(KilledBackEndTest, NoChangeIsHalfDone) {
  {
    const auto services = Start();
    services->Change([&] {
      for (int i = 0; i < kPeople; ++i) {
        Player& player = services->players.Create().player;
        Wallet(player).Add("pearls", 1000);
        people.push_back(player.id);
      }
      return true;
    });
  }
  for (uint32_t kill = 1; kill <= 80 && !HasFailure(); ++kill) {
    const pid_t process = fork();
    if (process == 0) LiveUntilKilled(kill);
    int status = 0;
    waitpid(process, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL);
    ExpectNothingHalfDone();
  }
  EXPECT_GT(Start()->players.Find(people[0])->data["numberOfWins"].Int(), 0) << "they have lived";
}

}  // namespace
}  // namespace backend
