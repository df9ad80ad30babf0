#include "app/client/shots.h"

#include "app/client/client_matches.h"
#include "app/client/match_window.h"
#include "app/client/waiting_view.h"
#include "assets/characters/look.h"
#include "engine/core/error.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/scene_object.h"
#include "engine/render/device.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/simulation/config/gameplay_content.h"
#include "modes/practice/practice_views.h"
#include "presentation/camera/character_matchmaking_cinematic_controller.h"
#include "presentation/camera/gameplay_matchmaking_cinematic_controller.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/endmatch/result_screen.h"
#include "presentation/hud/tutorial_gameplay_introduction.h"
#include "presentation/input/swipe_calibration_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/kit/web_page_view.h"
#include "ui/support/customer_support.h"
#include "ui/theme/widgets.h"

namespace app {

namespace {

struct Shot {
  std::string_view name;
  ui::View* (*create)();        // filled with something plausible
  void (*dismiss)() = nullptr;  // of what isn't a view
};

using Support = support::DefaultCustomerSupport;

const presentation::ResultView::Player kMaya{"Maya", "Maya", 5}, kTarek{"Tarek", "Tarek", 3};

struct PageShot {
  static ui::View* Create() {
    ui::Canvas& screen = ui::Canvas::Create("Page", 9000);
    page = core::Make<ui::WebPageView>(foundation::INativeWebView::Settings{.host = &screen.GetObject()});
    page->LoadHtml(R"(<h1>Welcome to the club</h1>
      <p>This week every match on the clay courts counts twice. Your first bag is on us.</p>
      <a href="rudara-claim://gift">Claim</a> <p>See you on court!</p>)");
    page->Show(false, 0);
    return nullptr;
  }
  static void Dismiss() {
    page->settings.host->Destroy();
    page = nullptr;
  }
  static inline std::shared_ptr<ui::WebPageView> page;
};

// Two players as they present themselves before their match.
struct CinematicShot {
  static ui::View* Create() {
    const match::LocalMatchContent& content = MatchContent();
    const std::shared_ptr<const match::AnimationMetadata> metadata(content.Server.Gameplay,
                                                                   &content.Server.Gameplay->Animations);
    constexpr float depth = 9, halfHeight = 1218;
    stage = &core::SceneObject::Create("Stage");
    ui::Canvas& canvas = ui::Canvas::Create("MatchmakingCinematic", depth);
    canvas.GetObject().Add<ui::CanvasView>();
    const auto image = [&](float y, core::Color back) -> ui::Image& {
      const core::Vector2 size{1125, halfHeight};
      ui::theme::Place(ui::theme::CreatePanel(canvas, size, ui::Surface(back)), {0, y}, size);
      ui::Image& picture = ui::theme::CreatePanel(canvas, size, ui::Surface(core::Color::Clear));
      ui::theme::Place(picture, {0, y}, size);
      return picture;
    };
    ui::Image& bottom = image(-halfHeight / 2, ui::theme::Rgb(0x2F7FE6));
    ui::Image& top = image(halfHeight / 2, ui::theme::Rgb(0xF08A3C));
    const auto character = [&](const char* look, float z) -> presentation::CharacterGameplayVisual& {
      auto& made = presentation::CharacterGameplayVisual::Create(assets::Look::Named(look), 0, metadata,
                                                                 &stage->GetTransform());
      made.GetTransform().SetPosition({0, 0, z});  // far from the court and from each other
      return made;
    };
    const auto film = [&]() -> presentation::CharacterMatchmakingCinematicController& {
      auto& made = presentation::CharacterMatchmakingCinematicController::Create();
      made.GetTransform().SetParent(&stage->GetTransform());
      return made;
    };
    presentation::GameplayMatchmakingCinematicController both(bottom, top);
    both.SetupCharacterA(character("Maya", 400), {0.35f, 0.6f}, film());
    both.SetupCharacterB(character("Tarek", 440), {0.65f, 0.6f}, film());
    both.Play();
    return canvas.GetObject().Get<ui::CanvasView>();
  }
  static void Dismiss() { stage->Destroy(); }
  static inline core::Ref<core::SceneObject> stage;
};

ui::View* CreateMessageBox() {
  using Make = ui::GenericPopupFactory;
  const auto text = [](std::string_view key) { return ui::Localizer::Localize(key); };
  auto& view = ui::GenericPopupView::Create();
  view.SetupButtons({text("build_connection_error_title"), text("build_connection_error_message")},
                    {Make::CreateConfirmButton(text("build_popup_try_again_button"), nullptr),
                     Make::CreateConfirmButton(text("build_popup_support_button"), nullptr,
                                               ui::theme::ButtonStyle::Orange)});
  view.Canvas().depth = 5;  // over the match
  return &view;
}

constexpr Shot kShots[] = {
    {"court", []() -> ui::View* { return nullptr; }},
    {"WaitingView", []() -> ui::View* { return &WaitingView::Create("match_searching"); }},
    {"TutorialGameplayIntroductionView",
     []() -> ui::View* {
       auto& view = presentation::TutorialGameplayIntroductionView::Create();
       view.Setup({kMaya.Name, kMaya.Look}, {kTarek.Name, kTarek.Look}, 3, [] {});
       view.Show();
       return &view;
     }},
    {"GenericPopupView", CreateMessageBox},
    {"ResultView", []() -> ui::View* { return &presentation::ResultView::Create(true, kMaya, kTarek); }},
    {"SwipeCalibrationView",
     []() -> ui::View* {
       auto& view = presentation::SwipeCalibrationView::Create();
       view.Setup(0.1f, 0, -0.5f, 0.5f);
       return &view;
     }},
    {"PracticeEndView",
     []() -> ui::View* {
       auto& view = modes::PracticeEndView::Create();
       view.Setup([] {}, 31);
       view.SetupScore(24);
       return &view;
     }},
    {"HelpCenter",
     []() -> ui::View* {
       Support::Initialize();
       Support::ShowHelpCenter();
       return nullptr;
     },
     Support::Reset},
    {"MatchmakingCinematic", CinematicShot::Create, CinematicShot::Dismiss},
    {"WebPage", PageShot::Create, PageShot::Dismiss},
};

// All pictures side by side, at half their size.
class ContactSheet {
 public:
  explicit ContactSheet(int count)
      : _sheet(Columns * render::Screen::Width() / 2,
               (count + Columns - 1) / Columns * (render::Screen::Height() / 2)) {}

  void Add(const render::Texture& picture) {
    const int width = picture.Width() / 2, height = picture.Height() / 2;
    const int left = _count % Columns * width, bottom = _sheet.Height() - (_count / Columns + 1) * height;
    ++_count;
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) {
        const auto pixel = [&](int right, int up) { return picture.GetPixel(2 * x + right, 2 * y + up); };
        _sheet.SetPixel(
            left + x, bottom + y,
            Lerp(Lerp(pixel(0, 0), pixel(1, 0), 0.5f), Lerp(pixel(0, 1), pixel(1, 1), 0.5f), 0.5f));
      }
  }
  void SavePng(const std::filesystem::path& file) const { _sheet.SavePng(file); }

 private:
  static constexpr int Columns = 4;
  render::Texture _sheet;
  int _count = 0;
};

}  // namespace

std::vector<std::filesystem::path> TakeShots(const ShotOptions& options) {
  std::vector<Shot> shots;
  std::string names;
  for (const Shot& shot : kShots) {
    if (options.Name == "all" || options.Name == shot.name) shots.push_back(shot);
    names += " " + std::string(shot.name);
  }
  if (shots.empty()) throw core::Argument("there is no screen " + options.Name + ", only" + names);

  const auto folder = std::filesystem::temp_directory_path() / "rudara-shots";
  core::Folders::SetData(folder / "data");
  std::filesystem::create_directories(core::Folders::Data());
  render::Device device({.title = "Rudara"});
  PrepareScreens(options.Width, options.Height, options.Language);
  const PlayedMatch match({.Seed = 3, .PlaysItself = true});
  constexpr double step = 1.0 / 60;
  constexpr int toFirstRally = 8 * 60, toRest = 90;  // steps
  core::Frame::Step(step, toFirstRally);

  std::vector<std::filesystem::path> files;
  ContactSheet sheet(int(shots.size()));
  for (const Shot& shot : shots) {
    ui::View* view = shot.create();
    if (view || shot.dismiss) core::Frame::Step(step, toRest);
    render::Screen::SavePng(files.emplace_back(folder / (std::string(shot.name) + ".png")));
    sheet.Add(render::Screen::Picture());
    if (view) view->Destroy();
    if (shot.dismiss) shot.dismiss();
  }
  if (files.size() > 1) sheet.SavePng(files.emplace_back(folder / "all.png"));
  return files;
}

}  // namespace app
