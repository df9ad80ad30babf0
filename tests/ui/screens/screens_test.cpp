/*
 * Presents each listed screen with sample services in every supported language and at two screen
 * heights, and looks for cut texts, player rows that open nothing and buttons that can't be
 * reached. The screens are gathered from the screen folders when the suite is instantiated, so a
 * screen added to a folder is tested without a change here. At the end the wireframe is destroyed
 * and the services are released, after which the scene may hold no root object.
 */
#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/driver.h"
#include "engine/ui/text.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/smart_text.h"
#include "ui/kit/pinned_list.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/sample_services.h"
#include "ui/screens/screen_list.h"

namespace ui {

std::ostream& operator<<(std::ostream& out, const ListedScreen& screen) { return out << screen.Name; }

namespace {

std::vector<ListedScreen> AllScreens() {
  std::vector<ListedScreen> all;
  for (const ScreenFolder* folder : ScreenFolders())
    all.insert(all.end(), folder->Screens.begin(), folder->Screens.end());
  return all;
}

struct ScreensTest : core::EngineTest, ::testing::WithParamInterface<ListedScreen> {
  ScreensTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();  // the settings show the other languages
  }
  // The language is static state that outlives the fixture, so it is reset for the tests that
  // follow.
  ~ScreensTest() override { Localization::Reset(); }

  void Look() const {
    for (const Text* text : core::Scene::FindAll<Text>())
      EXPECT_FALSE(text->Layout().IsCut())
          << Driver::PathOf(text->GetObject()) << " has no room for \"" << text->GetText() << '"';
    for (const PlayerRowView* row : core::Scene::FindAll<PlayerRowView>())
      EXPECT_TRUE(row->Clicked.HasHandlers() || !row->GetObject().Get<Button>()->IsInteractable())
          << Driver::PathOf(row->GetObject()) << " answers touches, but opens nothing";
    const std::vector<PinnedList*> lists = core::Scene::FindAll<PinnedList>();
    // The try block is the whole body of the loop, so an error about one button is recorded as a
    // failure and the remaining buttons are still looked at.
    for (const Button* button : core::Scene::FindAll<Button>()) try {
        // When the player's own row is out of sight, its copy covers other rows.
        for (PinnedList* list : lists) list->JumpToOwnRow(false);
        if (!lists.empty()) core::Frame::Step();
        // Skips backgrounds: the panel covers their middle, and players tap them beside it.
        const bool isBackground = button->GetObject().name == "Background";
        if (button->IsInteractable() && !isBackground) t.Reach(*RectTransform::Of(&button->GetTransform()));
      } catch (const core::Error& error) {
        ADD_FAILURE() << error.what();
      }
  }
  // Lists root objects by name, inactive ones included, so a leftover is named in the failed
  // comparison with the empty string.
  static std::string Objects() {
    std::string names;
    for (const core::SceneObject* object : core::Scene::AllObjects(core::Including::Inactive))
      if (!object->GetTransform().Parent()) names += object->name + " ";
    return names;
  }
  Driver t;
};

TEST_P(ScreensTest, HasRoomForItsTextsReachableButtonsAndAnEnd) {
  const auto languages = Localization::GetSupportedLanguages();
  ASSERT_GE(languages.size(), 3u);
  auto services = SampleServices();
  // The loop runs over a copy, so it doesn't depend on the list staying in place while the
  // language changes inside it.
  for (const LanguageInfo& language : std::vector(languages.begin(), languages.end())) {
    Localization::SetPreferredLanguageAsync(language.Id).Forget();
    SmartTextInitializer::Init();
    for (const int height : {2000, 2436}) {
      SCOPED_TRACE(language.Id + ", " + std::to_string(height) + " high");
      render::Screen::SetResolution(1125, height);
      services->Wireframe->PresentViewController(GetParam().Make(services));
      // Runs at 30 frames a second for as long as the screen asks: 2 seconds make 60 frames, and
      // the conversion to int drops a part of a frame.
      core::Frame::Step(1.0 / 30, int(30 * GetParam().Seconds));
      Look();
    }
  }
  services->Wireframe->Destroy();
  services.reset();
  core::Frame::Step(1.0 / 30, 2);
  EXPECT_EQ(Objects(), "");
}

INSTANTIATE_TEST_SUITE_P(All, ScreensTest, ::testing::ValuesIn(AllScreens()), [](const auto& test) {
  std::string name(test.param.Name);
  std::ranges::replace(name, '-', '_');  // test names can't have the hyphens of popups' names
  return name;
});

}  // namespace
}  // namespace ui
