#include "engine/audio/sound_engine.h"

#include "engine/audio/audio_source.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/scene_object.h"

namespace audio {
namespace {

using core::Frame;
using core::SceneObject;

constexpr std::string_view Sounds = R"({
  "Sounds": {
    "Hit": {"Switch": "Surface", "Cases": {"Clay": "Dull"}, "Otherwise": "Bright"},
    "Dull": {"Tones": [{"From": 100, "Seconds": 0.2, "Fall": 0, "Gain": 0.4}], "GainBy": {"Speed": [[0, 0.5], [10, 1]]}, "Near": 5},
    "Bright": {"Tones": [{"From": 2000, "Seconds": 0.2, "Fall": 0}]},
    "Crowd": {"Loop": 0.5, "Tones": [{"Wave": "Noise", "Seconds": 0.5, "Fall": 0, "Low": 800}], "Bus": "ambience"}
  },
  "Events": {"Play_Crowd": {"Play": ["Crowd"]}, "Stop_Crowd": {"Stop": ["Play_Crowd"], "Fade": 0.2}},
  "Dialogues": {
    "Cheer": {"Groups": ["Game", "Winner"], "Answers": [{"Path": ["Point", "Home"], "Play": "Bright"}, {"Path": ["Point", "*"], "Play": "Dull"}]},
    "Murmur": {"Groups": ["Game"], "Answers": [{"Path": ["Review"], "Play": "Dull"}]}
  },
  "States": {"Ambience": {"Off": {"ambience": 0}}}
})";

struct SoundEngineTest : core::EngineTest {
  SoundEngine engine;
  SceneObject& ball = SceneObject::Create("Ball");
  SoundEngineTest() { engine.LoadBank("test", Sounds); }

  struct Heard {
    float left = 0, right = 0;  // mean strengths
    int turns = 0;              // how often the sign changes: twice a wave
  };
  Heard Listen(float seconds) {
    std::vector<float> stereo(size_t(seconds * SampleRate) * 2);
    engine.Render(stereo);
    Heard heard;
    for (size_t i = 0; i < stereo.size(); i += 2) {
      heard.left += std::abs(stereo[i]) * 2 / float(stereo.size());
      heard.right += std::abs(stereo[i + 1]) * 2 / float(stereo.size());
      if (i) heard.turns += std::signbit(stereo[i]) != std::signbit(stereo[i - 2]);
    }
    return heard;
  }
};

TEST_F(SoundEngineTest, SwitchesParametersAndPlacesShapeWhatIsHeard) {
  auto& ears = SceneObject::Create("Ears").GetTransform();
  engine.listener = &ears;
  engine.Post(IdOf("Hit"), &ball);
  EXPECT_NEAR(Listen(0.1f).turns, 400, 5);  // 2000 Hz
  engine.StopAll();
  Listen(0.1f);

  engine.SetSwitch(IdOf("Surface"), IdOf("Clay"), &ball);
  ball.GetTransform().SetPosition({4, 0, 0});
  engine.Post(IdOf("Hit"), &ball);
  const Heard soft = Listen(0.1f);
  EXPECT_NEAR(soft.turns, 20, 2);
  EXPECT_GT(soft.right, soft.left * 1.5f);
  engine.StopAll();
  Listen(0.1f);
  engine.SetParameter(IdOf("Speed"), 10, &ball);
  engine.Post(IdOf("Hit"), &ball);
  EXPECT_GT(Listen(0.1f).right / soft.right, 1.5);
  engine.StopAll();
  Listen(0.1f);
  ball.GetTransform().SetPosition({50, 0, 0});
  engine.Post(IdOf("Hit"), &ball);
  EXPECT_LT(Listen(0.1f).right, soft.right / 3);
}

TEST_F(SoundEngineTest, ABankLoadedAgainSoundsAsItReadsNow) {
  constexpr std::string_view deep =
      R"({"Sounds": {"Hit": {"Tones": [{"From": 100, "Seconds": 0.2, "Fall": 0}]}}})";
  for (const auto& [text, turns] : {std::pair(Sounds, 400), {deep, 20}, {Sounds, 400}, {Sounds, 400}}) {
    engine.UnloadBank("test");
    EXPECT_FALSE(engine.IsEvent(IdOf("Hit")));
    engine.LoadBank("test", text);
    engine.Post(IdOf("Hit"));
    EXPECT_NEAR(Listen(0.1f).turns, turns, 5);
    engine.StopAll();
    Listen(0.1f);
  }
}

TEST_F(SoundEngineTest, ManySoundsAtOnceAreTurnedDownNotCut) {
  float most = 0;
  for (int count = 0; count < 20; ++count) engine.Post(IdOf("Hit"), &ball);
  std::vector<float> stereo(size_t(0.1f * SampleRate) * 2);
  engine.Render(stereo);
  for (const float sample : stereo) most = std::max(most, std::abs(sample));
  EXPECT_GT(most, 0.8f);
  EXPECT_LT(most, 0.9f);
}

TEST_F(SoundEngineTest, LoopsUntilItIsStoppedPausedOrItsSourceIsGone) {
  const uint32_t crowd = engine.Post(IdOf("Play_Crowd"), &ball);
  EXPECT_GT(Listen(1).left, 0.01f);
  engine.Pause(IdOf("Play_Crowd"), &ball);
  Listen(0.1f);
  EXPECT_EQ(Listen(0.1f).left, 0);
  engine.Resume(IdOf("Play_Crowd"), &ball);
  EXPECT_GT(Listen(0.1f).left, 0.01f);
  EXPECT_EQ(engine.Post(IdOf("Stop_Crowd"), &ball), 0u);
  const float first = Listen(0.05f).left;
  EXPECT_GT(first, 0);
  EXPECT_LT(Listen(0.1f).left, first);
  Listen(0.1f);
  EXPECT_EQ(Listen(0.1f).left, 0);
  EXPECT_FALSE(engine.IsPlaying(crowd));

  engine.Post(IdOf("Play_Crowd"), &ball);
  engine.SetState(IdOf("Ambience"), IdOf("Off"));
  engine.Update(0);
  Listen(0.1f);
  EXPECT_EQ(Listen(0.1f).left, 0);
  engine.SetState(IdOf("Ambience"), 0);
  engine.Update(0);
  EXPECT_GT(Listen(0.1f).left, 0);
  ball.DestroyNow();
  engine.Update(0);
  Listen(0.2f);
  EXPECT_EQ(Listen(0.1f).left, 0);
}

// If a crowd's noise paused at the end of each round, players would notice that it is a loop.
TEST_F(SoundEngineTest, NoiseGoesOnFromOneRoundToTheNext) {
  const Clip clip = Synthesise({.Tones = {{.Wave = Wave::Noise, .Seconds = 1, .Fall = 0}}, .Loop = 1});
  ASSERT_EQ(clip.samples.size(), size_t(SampleRate));
  const auto loudness = [](std::span<const float> samples) {
    float sum = 0;
    for (const float sample : samples) sum += std::abs(sample);
    return sum / float(samples.size());
  };
  const float usual = loudness(clip.samples);
  const std::span all(clip.samples);
  constexpr size_t moment = 300;
  for (const auto& part : {all.first(moment), all.subspan(all.size() / 16, moment), all.last(moment)})
    EXPECT_NEAR(loudness(part) / usual, 1, 0.2);
}

// Without an output, sounds still end at their time.
TEST_F(SoundEngineTest, EndsByTheGamesClock) {
  int ends = 0;
  const uint32_t hit = engine.Post(IdOf("Bright"), nullptr, [&] { ++ends; });
  Frame::Step(0.15);
  EXPECT_TRUE(engine.IsPlaying(hit));
  EXPECT_EQ(ends, 0);
  Frame::Step(0.1);
  EXPECT_FALSE(engine.IsPlaying(hit));
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(engine.Post(IdOf("Nothing")), 0u);
  EXPECT_FALSE(engine.IsEvent(IdOf("Nothing")));

  const uint32_t home[] = {IdOf("Point"), IdOf("Home")}, away[] = {IdOf("Point"), IdOf("Away")},
                 none[] = {IdOf("Serve"), 0};
  EXPECT_EQ(engine.Resolve(IdOf("Cheer"), home), IdOf("Bright"));
  EXPECT_EQ(engine.Resolve(IdOf("Cheer"), away), IdOf("Dull"));
  EXPECT_EQ(engine.Resolve(IdOf("Cheer"), none), 0u);
  using Names = std::vector<uint32_t>;
  EXPECT_EQ(engine.GroupsOf(IdOf("Cheer")), (Names{IdOf("Game"), IdOf("Winner")}));
  EXPECT_EQ(engine.DialoguesAffectedBy(IdOf("Winner")), Names{IdOf("Cheer")});
  EXPECT_EQ(engine.DialoguesAffectedBy(IdOf("Game")).size(), 2u);

  engine.UnloadBank("test");
  EXPECT_FALSE(engine.IsEvent(IdOf("Bright")));
  EXPECT_THROW(engine.LoadBank("bad", R"({"Sounds": {"A": {"Tones": [{"Wave": "Round"}]}}})"), core::Error);
}

TEST_F(SoundEngineTest, NoSoundBeginsWhileMasterAudioIsOff) {
  const uint32_t crowd = engine.Post(IdOf("Play_Crowd"), &ball);
  engine.MasterAudioEnabled(false);
  EXPECT_EQ(engine.Post(IdOf("Bright")), 0u);
  EXPECT_EQ(engine.PlaySound(IdOf("Bright")), 0u);
  engine.SetParameter(IdOf("Speed"), 5);
  EXPECT_EQ(engine.GetParameter(IdOf("Speed")), 0);
  engine.SetSwitch(IdOf("Surface"), IdOf("Clay"), &ball);
  EXPECT_EQ(engine.GetSwitch(IdOf("Surface"), &ball), IdOf("Clay"));
  EXPECT_TRUE(engine.IsPlaying(crowd));
  engine.Post(IdOf("Stop_Crowd"), &ball);
  EXPECT_FALSE(engine.IsPlaying(crowd));
  engine.MasterAudioEnabled(true);
  EXPECT_NE(engine.Post(IdOf("Bright")), 0u);
}

// Sounds that nobody could hear when they were played aren't played later.
TEST_F(SoundEngineTest, IsSilentWithoutLoudspeakersAndInTheBackground) {
  for (const char* driver : {"none", "dummy"}) {
    setenv("SDL_AUDIODRIVER", driver, 1);
    SoundEngine muted;
    muted.LoadBank("test", Sounds);
    muted.OpenOutput();
    muted.SetPaused(true);
    muted.Post(IdOf("Bright"));
    Frame::Step(0.15);
    Frame::Step(0.15);
    std::vector<float> stereo(2000);
    muted.Render(stereo);
    EXPECT_EQ(*std::ranges::max_element(stereo), 0) << driver;
  }
  unsetenv("SDL_AUDIODRIVER");
}

// Banks that are loaded side by side share no names, and refer only to sounds that exist.
TEST_F(SoundEngineTest, TheShippedBanksFitTogether) {
  std::set<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator("content/audio")) {
    const Bank bank = Bank::Read(core::ReadFile(file.path()).value(), file.path().string());
    std::vector<std::string> named;
    for (const auto& [sound, values] : bank.Sounds) {
      EXPECT_TRUE(names.insert(sound).second) << sound;
      for (const auto& [value, chosen] : values.Cases) named.push_back(chosen);
      if (!values.Otherwise.empty()) named.push_back(values.Otherwise);
      named.insert(named.end(), values.OneOf.begin(), values.OneOf.end());
    }
    for (const auto& [event, values] : bank.Events) {
      EXPECT_TRUE(names.insert(event).second) << event;
      named.insert(named.end(), values.Play.begin(), values.Play.end());
    }
    for (const auto& [dialogue, values] : bank.Dialogues)
      for (const Dialogue::Answer& answer : values.Answers) {
        named.push_back(answer.Play);
        EXPECT_LE(answer.Path.size(), values.Groups.size()) << dialogue;
      }
    for (const std::string& sound : named) EXPECT_TRUE(bank.Sounds.contains(sound)) << sound;
  }
  EXPECT_FALSE(names.empty());
}

}  // namespace
}  // namespace audio
