#include "engine/core/scene.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/routine.h"

using namespace core;

namespace {

std::vector<std::string> story;

// Records all callbacks, and calls `act` in each.
struct Teller : Behaviour {
  CLONEABLE(Teller)
  std::function<void(Teller&, std::string_view)> act;

  void Tell(std::string_view what) {
    story.push_back(GetObject().name + " " + std::string(what));
    if (act) act(*this, what);
  }
  void Awake() override { Tell("awake"); }
  void OnEnable() override { Tell("enable"); }
  void Start() override { Tell("start"); }
  void FixedUpdate() override { Tell("fixed"); }
  void Update() override { Tell("update"); }
  void LateUpdate() override { Tell("late"); }
  void OnDisable() override { Tell("disable"); }
  void OnDestroy() override { Tell("destroy"); }
  Routine TellTwice() {
    Tell("routine");
    co_await NextFrame();
    Tell("routine");
  }
};

struct Scenes : EngineTest {
  void SetUp() override { story.clear(); }
  std::string Told() {
    std::string told;
    for (const auto& line : std::exchange(story, {})) told += (told.empty() ? "" : ", ") + line;
    return told;
  }
  Teller& Tell(std::string name, Transform* parent = nullptr) {
    return SceneObject::Create(std::move(name), parent).Add<Teller>();
  }
};

TEST_F(Scenes, CallBehavioursInTheirOrder) {
  Teller& a = Tell("a");
  EXPECT_EQ(Told(), "a awake, a enable");
  Frame::StepFixed();
  EXPECT_EQ(Told(), "a start, a fixed, a update, a late");
  a.GetObject().SetActive(false);
  Frame::StepFixed();
  a.GetObject().SetActive(true);
  a.GetObject().Destroy();
  EXPECT_TRUE(a.GetObject().IsLeaving());
  EXPECT_EQ(Told(), "a disable, a enable");
  Frame::StepFixed();
  EXPECT_EQ(Told(), "a fixed, a update, a late, a disable, a destroy");
}

TEST_F(Scenes, UpdateObjectsAddedInLateUpdatesBeforeDrawingThem) {
  const Connection drawing = Frame::Add(Phase::Draw, "draw", [] { story.emplace_back("draw"); });
  const auto addOnce = [](std::function<void()> add) {
    return [add = std::move(add), done = false](Teller&, std::string_view what) mutable {
      if (what == "late" && !std::exchange(done, true)) add();
    };
  };
  Tell("a").act = addOnce([&] { Tell("b").act = addOnce([&] { Tell("c"); }); });
  Frame::Step(0);
  EXPECT_EQ(Told(),
            "a awake, a enable, a start, a update, a late, b awake, b enable, b start, b late, "
            "c awake, c enable, draw");  // c has to wait, or behaviours could add each other for ever
  Frame::Step(0);
  EXPECT_EQ(Told(), "c start, a update, b update, c update, a late, b late, c late, draw");
}

TEST_F(Scenes, WakeWhatWasHiddenOnlyOnceItShows) {
  SceneObject& parent = SceneObject::Create("parent");
  parent.SetActive(false);
  Teller& child = Tell("child", &parent.GetTransform());
  EXPECT_EQ(Told(), "");
  EXPECT_TRUE(child.GetObject().IsActiveSelf());
  parent.SetActive(true);
  EXPECT_EQ(Told(), "child awake, child enable");
  child.GetTransform().SetParent(nullptr);
  parent.DestroyNow();
  EXPECT_EQ(Told(), "");
}

// Every callback switches, destroys or creates something, also the object it belongs to.
TEST_F(Scenes, SurviveWhatCallbacksDoToThem) {
  const char* const moments[] = {"awake", "enable", "start", "fixed", "update", "late", "disable", "destroy"};
  const std::function<void(Teller&)> deeds[] = {
      [](Teller& t) { t.GetObject().DestroyNow(); },
      [](Teller& t) { t.GetObject().SetActive(false); },
      [](Teller& t) { t.GetObject().SetActive(!t.GetObject().IsActiveSelf()); },
      [](Teller& t) { t.GetObject().Remove(t); },
      [](Teller& t) { t.GetTransform().Parent()->GetObject().DestroyNow(); },
      [](Teller& t) { t.GetTransform().Parent()->GetObject().SetActive(false); },
      [](Teller& t) {
        for (Transform& sibling : t.GetTransform().Parent()->Children()) sibling.GetObject().DestroyNow();
      },
      [](Teller& t) {
        if (story.size() < 200) Instantiate(t, t.GetTransform().Parent()).act = nullptr;
      },
      [](Teller& t) { t.GetTransform().SetParent(nullptr); },
      [](Teller& t) { t.GetObject().Add<Teller>(); },
      [](Teller& t) { t.GetObject().GetScene()->Unload(); },
      [](Teller&) { throw std::runtime_error("callback"); },
  };
  logging::Capture quiet;
  for (const char* moment : moments)
    for (size_t deed = 0; deed < std::size(deeds); ++deed) {
      SCOPED_TRACE(std::string(moment) + " does deed " + std::to_string(deed));
      const auto act = [&, done = false](Teller& t, std::string_view what) mutable {
        if (what == moment && !std::exchange(done, true)) deeds[deed](t);
      };
      SceneObject& parent = SceneObject::Create("parent");
      const Ref<SceneObject> family = &parent;
      parent.SetActive(false);
      Tell("elder", &parent.GetTransform());
      Tell("actor", &parent.GetTransform()).act = act;
      Tell("younger", &parent.GetTransform());
      parent.SetActive(true);
      Frame::StepFixed(2);
      if (family) family->DestroyNow();
      Frame::Reset();
      EXPECT_FALSE(family);
      EXPECT_EQ(std::ranges::count(story, "elder destroy"), 1);
      story.clear();
    }
}

// Callbacks do random things to random objects, which makes further callbacks do more of the same.
TEST_F(Scenes, SurviveRandomDeedsWithinDeeds) {
  logging::Capture quiet(logging::Level::Fatal);
  SeededRandom seeded(4);
  const auto random = [&](size_t below) { return static_cast<size_t>(seeded.Next()) % below; };
  int depth = 0;
  std::function<void(Teller&, std::string_view)> act;
  const auto any = [&]() -> SceneObject* {
    const auto all = Scene::AllObjects(Including::Inactive);
    return all.empty() ? nullptr : all[random(all.size())];
  };
  act = [&](Teller&, std::string_view) {
    SceneObject* const object = any();
    SceneObject* const other = any();
    if (!object || depth > 6 || random(3) == 0) return;
    ++depth;
    const Ref<Scene> scene = other->GetScene();
    try {
      switch (random(13)) {
        case 0: object->DestroyNow(); break;
        case 1: object->Destroy(); break;
        case 2:
        case 3: object->SetActive(!object->IsActiveSelf()); break;
        case 4: object->GetTransform().SetParent(&other->GetTransform()); break;
        case 5: object->GetTransform().SetParent(nullptr); break;
        case 6: Instantiate(*object, &other->GetTransform()); break;
        case 7: object->Add<Teller>().act = act; break;
        case 8:
          if (Teller* teller = object->Get<Teller>()) object->Remove(*teller);
          break;
        case 9: scene->Take(*object); break;
        case 10: object->GetTransform().SetSiblingIndex(random(4)); break;
        case 11:
          if (Teller* teller = object->Get<Teller>()) teller->StartRoutine(teller->TellTwice());
          break;
        case 12:
          if (random(10) == 0) scene->Unload();
          break;
      }
    } catch (const InvalidOperation&) {  // refused, such as a parent below its child
    }
    --depth;
  };
  for (int i = 0; i < 2000; ++i) {
    if (Scene::AllObjects(Including::Inactive).size() < 30) Tell("new").act = act;
    if (Scene::AllObjects(Including::Inactive).size() > 300) Scene::Active().Unload();
    if (i % 100 == 0) Scene::Create("another").MakeActive();
    Frame::StepFixed();
    for (SceneObject* object : Scene::AllObjects(Including::Inactive)) {
      const Transform* parent = object->GetTransform().Parent();
      ASSERT_EQ(object->IsActive(), object->IsActiveSelf() && (!parent || parent->GetObject().IsActive()));
      for (const auto& behaviour : object->Behaviours())
        ASSERT_EQ(behaviour->IsRunning(), object->IsActive());
    }
    story.clear();
  }
}

// A shared object ends with the frame in which it was released. What it destroys then mustn't be drawn again.
TEST_F(Scenes, LoseWhatAReleasedObjectDestroysInTheSameFrame) {
  struct Owner : Object {
    Owner() : court(&SceneObject::Create("court")) {}
    ~Owner() override { court->Destroy(); }
    const Ref<SceneObject> court;
  };
  struct OwnersOwner : Object {
    const std::shared_ptr<Owner> owner = Make<Owner>();
  };
  auto owner = Make<OwnersOwner>();
  Frame::Step();
  EXPECT_TRUE(Scene::FindObject("court"));
  owner = nullptr;
  Frame::Step();
  EXPECT_FALSE(Scene::FindObject("court"));
}

TEST_F(Scenes, ReadNullOnceDestroyedAtOnce) {
  SceneObject& parent = SceneObject::Create("parent");
  Teller& child = Tell("child", &parent.GetTransform());
  const Ref<Teller> behaviour = &child;
  const Ref<Transform> place = &child.GetTransform();
  const Ref<SceneObject> object = &child.GetObject();
  bool reachable = false;
  child.act = [&](Teller&, std::string_view what) {
    reachable |= what == "destroy" && behaviour && place && object;
  };
  parent.DestroyNow();
  EXPECT_TRUE(reachable);
  EXPECT_FALSE(behaviour || place || object);
  EXPECT_EQ(Scene::FindObject("parent"), nullptr);
}

struct Arm : Behaviour {
  CLONEABLE(Arm)
  float length = 1;
  Ref<SceneObject> hand, stranger;
  Event<> moved;
  float lengthWhenAwake = 0;
  void Awake() override { lengthWhenAwake = length; }
  void OnCloned(const Copies& copies) override {
    copies.Follow(hand);
    copies.Follow(stranger);
  }
};

TEST_F(Scenes, CopyTemplatesWithTheirValuesAndInnerRefs) {
  SceneObject& stranger = SceneObject::Create("stranger");
  const auto original = SceneObject::CreateTemplate("arm");
  SceneObject& hand = SceneObject::Create("hand", &original->GetTransform());
  hand.tag = "grip";
  hand.GetTransform().SetLocalPosition({0, 2, 0});
  Arm& arm = original->Add<Arm>();
  arm.length = 3;
  arm.hand = &hand;
  arm.stranger = &stranger;
  EXPECT_EQ(Scene::FindFirst<Arm>(Including::Inactive), nullptr);
  EXPECT_THROW(original->Destroy(), InvalidOperation);  // at once, not at the frame's end

  Arm& copy = Instantiate(arm);
  EXPECT_EQ(copy.lengthWhenAwake, 3);
  ASSERT_NE(copy.hand, arm.hand);
  EXPECT_EQ(copy.hand.Get(), Scene::FindTagged("grip"));
  EXPECT_EQ(copy.hand->GetTransform().Position(), Vector3(0, 2, 0));
  EXPECT_EQ(copy.stranger.Get(), &stranger);

  struct LongArm : Arm {};
  original->Add<LongArm>();
  EXPECT_THROW(Instantiate(*original), InvalidOperation);  // it would lose what LongArm adds
}

TEST_F(Scenes, KeepSiblingsInOrderWhileTheyComeAndGo) {
  SceneObject& parent = SceneObject::Create("parent");
  const Transform& place = parent.GetTransform();
  for (const char* name : {"a", "b", "c", "d", "e"}) SceneObject::Create(name, &parent.GetTransform());
  const auto names = [&] {
    std::string all;
    for (Transform& child : place.Children()) all += child.GetObject().name;
    return all;
  };
  place.Find("b")->GetObject().DestroyNow();
  EXPECT_EQ(names(), "acde");
  EXPECT_EQ(place.Find("d")->SiblingIndex(), 2);
  place.Find("e")->SetAsFirst();
  place.Find("a")->SetSiblingIndex(2);
  EXPECT_EQ(names(), "ecad");

  std::string walked;
  for (Transform& child : place.Children()) {
    walked += child.GetObject().name;
    if (child.GetObject().name != "c") continue;
    place.Find("e")->GetObject().DestroyNow();
    place.Find("a")->GetObject().DestroyNow();
    SceneObject::Create("f", &parent.GetTransform());
    EXPECT_EQ(place.Children()[1].GetObject().name, "d");
  }
  EXPECT_EQ(walked, "ecd");
  EXPECT_EQ(names(), "cdf");
}

TEST_F(Scenes, StandSideBySideAndExchangeObjects) {
  Scene& menu = Scene::Create("menu");
  Scene& arena = Scene::Create("arena");
  menu.MakeActive();
  Teller& ball = Tell("ball");
  Told();
  arena.Take(ball.GetObject());
  EXPECT_EQ(Told(), "");  // a change of scene doesn't disable it
  menu.Unload();
  EXPECT_EQ(Scene::FindFirst<Teller>(), &ball);
  arena.Unload();
  EXPECT_EQ(Told(), "ball disable, ball destroy");
}

}  // namespace
