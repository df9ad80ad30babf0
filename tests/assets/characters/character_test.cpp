/*
 * Checks the animated characters by posing them and measuring where their parts are. The first
 * tests sample clips at chosen times and compare racket and foot positions with limits; the next
 * ones drive the Animator through its parameters and step frames to see which states it enters,
 * also on a copied character. The last test draws five posed characters and compares them with a
 * stored picture. New or changed motions have to stay within these limits, and a visible change
 * also needs a new reference picture.
 */
#include "assets/characters/character_controller.h"
#include "assets/characters/figure.h"
#include "assets/characters/posed.h"
#include "engine/core/engine_test.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/render/light.h"
#include "engine/render/same_picture.h"

namespace assets {
namespace {

using animation::Animator;
using core::SceneObject;
using core::Vector3;

struct CharacterTest : core::EngineTest {
  // Returns the first object of that name in the character's tree. Throws if there is none, so a
  // renamed part ends the test with its name instead of a null access.
  static core::Transform& Part(SceneObject& character, std::string_view name) {
    for (SceneObject* object : character.Tree())
      if (object->name == name) return object->GetTransform();
    throw std::runtime_error("no " + std::string(name));
  }
};

TEST_F(CharacterTest, TheRacketMeetsTheBallAtItsFastest) {
  // Each row has the clip, the side of the body on which a right-hander hits (1, -1, or 0 for
  // overhead strokes) and the lowest and highest contact height.
  for (const auto& [stroke, x, least, most] : {std::tuple("Forehand", 1, 0.8f, 1.3f),
                                               {"Forehand_Far", 1, 0.7f, 1.2f},
                                               {"Backhand", -1, 0.8f, 1.3f},
                                               {"Backhand_Far", -1, 0.7f, 1.2f},
                                               {"Volley_Forehand", 1, 1.1f, 1.6f},
                                               {"Volley_Backhand", -1, 1.1f, 1.6f},
                                               {"Smash", 0, 2.4f, 2.8f},
                                               {"Service", 0, 2.4f, 2.8f}})
    for (const bool left : {false, true}) {
      SCOPED_TRACE(std::string(stroke) + (left ? " left-handed" : ""));
      Look look;
      look.LeftHanded = left;
      SceneObject& character = CreateCharacter(look);
      const core::Transform& strings = Part(character, "RacketStrokeIK_U");
      const auto clip = Motions::For(left)[stroke];
      // The clip's first event marks the contact, so an event added before it would move all
      // measurements below.
      const float contact = clip->events.front().time;
      // Each call poses the same character again, so a position has to be copied before the next
      // call, as the return by value does.
      const auto at = [&](float time) {
        Pose(character, look, stroke, time);
        return strings.Position();
      };
      const Vector3 hit = at(contact);
      EXPECT_GT(hit.z, 0.2f);  // in front of the body
      EXPECT_GE(hit.y, least);
      EXPECT_LE(hit.y, most);
      // Left-handers mirror the side. For a backhand x is -1, so a right-hander needs hit.x of at
      // most -0.6 and a left-hander at least 0.6. For overhead strokes the product is 0 and
      // passes.
      EXPECT_GE(hit.x * float(left ? -x : x), x ? 0.6f : 0);
      // The mean speed over the 0.02 seconds around the contact: moving 0.2 in that time gives 10,
      // which is above the limit of 9.
      const float pace = Distance(at(contact + 0.01f), at(contact - 0.01f)) / 0.02f;
      EXPECT_GT(pace, std::string_view(stroke).starts_with("Volley") ? 3 : 9);
      EXPECT_GT(at(contact + 0.01f).z, at(contact - 0.01f).z);
    }
}

TEST_F(CharacterTest, FeetStandStillOnTheGroundWhileTheyCarry) {
  SceneObject& character = CreateCharacter({});
  for (const auto& [name, speed, direction] : {std::tuple("Run_0", Motions::RunSpeed, 0.f),
                                               {"Run_45", Motions::RunSpeed, 45.f},
                                               {"Run_180", Motions::RunSpeed, 180.f},
                                               {"Walk_90", Motions::WalkSpeed, 90.f},
                                               {"Walk_180", Motions::WalkSpeed, 180.f}}) {
    const auto clip = Motions::For(false)[name];
    const Vector3 way = core::Quaternion::Euler(0, direction, 0) * Vector3::Forward;
    std::optional<Vector3> landed;
    // Samples the clip from 10 to 25 percent of its length, when the left foot carries, at 240
    // steps a second.
    for (float time = 0.1f * clip->length; time < 0.25f * clip->length; time += 1 / 240.f) {
      Pose(character, {}, name, time);
      // The clip plays on the spot, so the distance the body would have covered is added. A
      // planted foot slides back in the clip exactly as fast as the body advances, which keeps
      // this sum constant.
      const Vector3 foot = Part(character, "L_Toe_JNT").Position() + way * (speed * time);
      // The first sample is the reference, so a slow drift adds up and is noticed, too.
      if (!landed) landed = foot;
      EXPECT_LT(Distance(foot, *landed), 0.03f) << name << " at " << time;
    }
    EXPECT_EQ(clip->events.size(), 2u);
  }
}

TEST_F(CharacterTest, DoesWhatTheMatchAsksFor) {
  SceneObject& character = CreateCharacter(Look::Named("Ines"));
  auto& animator = *character.GetInChildren<Animator>();
  // Returns the states of both animator layers one frame after setting the given flags. Rebind
  // comes first, so that flags from the previous call don't influence this one.
  const auto state = [&](std::initializer_list<const char*> flags, float pace = 0) {
    animator.Rebind();
    for (const char* flag : flags) animator.SetBool(flag, true);
    animator.SetFloat("Pace", pace);
    core::Frame::Step();
    return std::pair(animator.Current(0).state, animator.Current(1).state);
  };
  using Pair = std::pair<core::NameId, core::NameId>;
  EXPECT_EQ(state({}), Pair("Idle_Relaxed", "Nothing"));
  EXPECT_EQ(state({"InGame"}), Pair("Idle", "Nothing"));
  EXPECT_EQ(state({"InGame", "Moving", "Running"}, 1), Pair("Run", "Nothing"));
  // Neither Moving nor Running is set here, so the pace alone has to start the walk.
  EXPECT_EQ(state({"InGame"}, 0.5f), Pair("Walk", "Nothing"));
  // The layers differ on purpose: the first keeps running while the second already prepares the
  // stroke.
  EXPECT_EQ(state({"InGame", "Moving", "Running", "Prepare", "BackhandGroundStroke"}, 1),
            Pair("Run", "Prepare_Backhand"));
  EXPECT_EQ(state({"InGame", "Swing", "ForehandGroundStroke", "SuperFar"}),
            Pair("Forehand_Far", "Forehand_Far"));
  EXPECT_EQ(state({"InGame", "Swing", "Serve"}), Pair("Service", "Service"));
  EXPECT_EQ(state({"PointCelebration"}), Pair("PointCelebration", "PointCelebration"));
  EXPECT_EQ(state({"InGame", "FlyBy"}), Pair("FlyBy", "Nothing"));
  // FlyBy is still set from the last call of `state`, which gives the trigger something to clear.
  animator.SetTrigger("Reset");
  core::Frame::Step();
  EXPECT_FALSE(animator.GetBool("FlyBy"));
  for (const auto& bone : animator.bones) EXPECT_TRUE(bone);
  // This look is left-handed, so the racket has to hang below the left hand.
  EXPECT_TRUE(Part(character, "Racket").IsChildOf(Part(character, "L_Hand_JNT")));
}

TEST_F(CharacterTest, ACopyMovesByItself) {
  SceneObject& character = CreateCharacter({});
  SceneObject& copy = Instantiate(character);
  copy.GetInChildren<Animator>()->SetBool("InGame", true);
  core::Frame::Step(1 / 60.0, 60);
  // Only the copy is in the game. After 60 frames, one second, its head must be lower than that of
  // the original, which still stands relaxed. Shared bones or parameters would give both the same
  // height.
  EXPECT_GT(Part(character, "Head_JNT").Position().y, Part(copy, "Head_JNT").Position().y + 0.05f);
  // The copied animator must refer to bones in its own tree, not to those of the original.
  EXPECT_TRUE(copy.GetInChildren<Animator>()->bones[size_t(animation::HumanBone::Head)]->IsChildOf(
      copy.GetTransform()));
}

// Compares some characters and poses with a reference picture.
TEST_F(CharacterTest, LookAsBefore) {
  // A relative path, so the test has to run from the folder that contains `tests`.
  const std::filesystem::path reference = "tests/assets/characters/characters.png";
  const auto drawn = std::filesystem::temp_directory_path() / "rudara-characters.png";
  {
    render::Device device({.title = "test"});
    render::Screen::SetResolution(900, 320, 4);
    // Five figures 1.55 apart, from -3.1 to 3.1, stand evenly around the camera at 0.
    float x = -3.1f;
    for (const auto& [name, turn, movement, time] : {std::tuple("Maya", 195.f, "Idle_HandOnHip", 0.f),
                                                     {"Simon", 20.f, "Forehand", 0.1f},
                                                     {"Tarek", 200.f, "Backhand", 0.05f},
                                                     {"Nils", 150.f, "Run_0", 0.1f},
                                                     {"Ines", 190.f, "PointCelebration", 0.34f}}) {
      Look look = Look::Named(name);
      if (look.Style == HairStyle::Quiff)  // this one wears every kind of item
        for (const char* item :
             {"37f7510d-42fc-473c-b90d-60f4cf59480b", "291dfd81-73e7-4a1a-964a-3c664fb196da",
              "1d15278b-5da0-4a3c-b7a2-9cf44a65af43", "8f6171dd-0bf2-585d-a910-e67b96a4bd00",
              "33cdfa58-11a7-472b-a409-c3ce53375b81"})
          look.Wear(item);
      // The look has to be complete by now, since the character is created from it.
      SceneObject& character = CreateCharacter(look);
      character.GetTransform().SetPosition({x, 0, 0});
      character.GetTransform().SetRotation(core::Quaternion::Euler(0, turn, 0));
      Pose(character, look, movement, time);
      x += 1.55f;
    }
    SceneObject::Create("Sun").Add<render::Light>().SetTowards(render::Light::StandardDirection);
    SceneObject& eye = SceneObject::Create("Camera");
    eye.GetTransform().SetPosition({0, 1.2f, -20});
    auto& camera = eye.Add<render::Camera>();
    // Without perspective the outer figures are seen from the same angle as the middle one.
    camera.orthographic = true;
    camera.orthographicSize = 1.4f;
    camera.backgroundColor = core::Color::ParseHex("BFD8FF").value();
    render::Screen::SavePng(drawn);
    core::Frame::Reset();
  }
  // The block above has ended, so the device is gone before the pictures are compared.
  render::ExpectSamePicture(reference, drawn);
}

}  // namespace
}  // namespace assets
