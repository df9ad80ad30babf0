#include "backend/events/blitz.h"

#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/engine_test.h"
#include "engine/core/folders.h"

namespace backend {

struct BlitzTest : core::EngineTest {
  std::unique_ptr<Services> Start() const {
    return std::make_unique<Services>(core::Folders::Data() / "backend",
                                      core::Folders::Content() / "metagame", "");
  }
};

TEST_F(BlitzTest, PlayersSignUpAtWeekendsAndStayInTheirLeague) {
  std::unique_ptr<Services> services = Start();
  const std::string id = services->Change([&] { return services->players.Create().player.id; });
  const auto blitz = [&] { return Blitz(*services, *services->players.Find(id)); };
  const int64_t toWednesday = (2 - (services->clock.Now() / 86400 + 3) % 7 + 7) % 7;
  services->clock.Move(toWednesday * 86400);
  EXPECT_FALSE(blitz().Describe().Contains("BlitzLeague"));  // the player hasn't reached the blitz's tour
  services->clock.Move(3 * 86400);
  EXPECT_THROW(blitz().SignUp(), Refusal);
  services->clock.Move(-3 * 86400);
  services->Change([&] { return Wallet(*services->players.Find(id)).Add("maxTrophies", 400); });
  EXPECT_THROW(blitz().SignUp(), Refusal);
  // Clients know the league before the sign-up.
  EXPECT_EQ(blitz().Describe().At("BlitzLeague").At("Type").Text(), "rookie");

  services->clock.Move(3 * 86400);
  EXPECT_THROW(blitz().TourForMatch(), Refusal);
  services->Change([&] { return blitz().SignUp(); });
  services = Start();
  services->clock.Move((toWednesday + 3) * 86400);
  EXPECT_EQ(blitz().TourForMatch(), "Tour2");
  EXPECT_EQ(blitz().League(), "rookie");
  services->clock.Move(7 * 86400);
  EXPECT_THROW(blitz().TourForMatch(), Refusal);  // the next blitz needs another sign-up
}

}  // namespace backend
