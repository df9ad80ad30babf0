/*
 * Turns a name into picture files. TakeShots collects the matching folders, has them drawn, and
 * returns the files that exist afterwards. Draw handles one folder with its own data folder,
 * device and, if needed, running match; it presents each screen, steps time by hand and saves the
 * picture. Several folders are drawn in child processes, which hand back nothing but an exit
 * status, so the files on disk are the real result.
 */
#include "app/client/shots.h"

#include <sys/wait.h>
#include <unistd.h>

#include <iostream>

#include "app/client/developer_tools.h"
#include "app/client/match_window.h"
#include "app/client/sample_ground.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/error.h"
#include "engine/core/frame.h"
#include "engine/render/device.h"
#include "engine/render/screen.h"
#include "ui/screens/rewards/bag_picture.h"
#include "ui/screens/sample_services.h"
#include "ui/screens/screen_list.h"

namespace app {

namespace {

constexpr double kStep = 1.0 / 60;
// With no screens listed, Draw saves the bare match and returns early.
constexpr ui::ScreenFolder kCourt{"court", {}, true};

std::filesystem::path Target(std::string_view name) { return ShotsFolder() / (std::string(name) + ".png"); }

// All pictures side by side, at half their size.
class ContactSheet {
 public:
  // Rounds the number of rows up: five pictures of 540 x 1170 need (5 + 3) / 4 = 2 rows, so the
  // sheet is 4 * 270 = 1080 wide and 2 * 585 = 1170 high.
  explicit ContactSheet(int count)
      : _sheet(Columns * render::Screen::Width() / 2,
               (count + Columns - 1) / Columns * (render::Screen::Height() / 2)) {}

  void Add(const render::Texture& picture) {
    const int width = picture.Width() / 2, height = picture.Height() / 2;
    // Fills rows from the left and from the top, while y counts upwards. On a sheet 1170 high, the
    // sixth picture (_count is 5) gets left = 1 * 270 and bottom = 1170 - 2 * 585 = 0.
    const int left = _count % Columns * width, bottom = _sheet.Height() - (_count / Columns + 1) * height;
    ++_count;
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) {
        // Each pixel of the sheet is the average of a square of 2 x 2 pixels in the picture.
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

// Waits for the answers to a screen's requests, so that the picture has them however busy the machine is.
void AwaitAnswers() {
  // Steps this short let answers be handled while animations hardly move on. The wait ends after
  // 100 ms without a post, or after 30 posts, so a screen that keeps posting can't hold it up
  // forever.
  constexpr double instant = 0.001;
  core::Frame::Step(instant);
  for (int answers = 0; answers < 30; ++answers) {
    if (!core::DispatchQueue::WaitForPost(std::chrono::milliseconds(100))) return;
    core::Frame::Step(instant);
  }
}

void Draw(const ui::ScreenFolder& folder, const ShotOptions& options) {
  // Comes first, so that it is destroyed last: the device, the match and the screens are gone
  // before their data folder is deleted.
  const SamplePlayersData data;
  render::Device device({.title = "Rudara"});
  PrepareScreens(options.Width, options.Height, options.Language);
  std::shared_ptr<PlayedMatch> match;
  // Result screens are drawn over a match that is still running. Its players have no signature moves, because
  // the flames of these are out when a real match ends.
  const bool isOver = folder.Name == ui::EndMatchScreens.Name;
  const auto playMatch = [&match, isOver] {
    constexpr int toFirstRally = 8 * 60;  // steps
    // Lets go of the old match before the next is made. The fixed seed and 480 steps of 1/60 s,
    // which is 8 seconds, bring each match to the same point.
    match.reset();
    PlayedMatchOptions played{.Seed = 3, .PlaysItself = true};
    if (isOver) played.Move = match::SignatureMoveType::None;
    match = core::Make<PlayedMatch>(std::move(played));
    core::Frame::Step(kStep, toFirstRally);
  };
  if (folder.OverMatch) playMatch();
  if (folder.Screens.empty()) return render::Screen::SavePng(Target(folder.Name));

  const auto services = ui::SampleServices(options.Player);
  const auto ground = CreateSampleGround(folder.OverMatch || folder.HasScene);
  ContactSheet sheet(int(folder.Screens.size()));
  for (const ui::ListedScreen& listed : folder.Screens) {
    std::filesystem::remove(Target(listed.Name));  // left by an earlier run
    ui::ViewController::Pointer screen;
    // A screen that can't be made is left out, and the others are still drawn.
    try {
      screen = listed.Make(services);
      if (!screen) throw core::InvalidOperation("there is none for this player");
    } catch (const std::exception& reason) {  // beginners can't see all screens
      std::cerr << "without " << listed.Name << ": " << reason.what() << std::endl;
      continue;
    }
    ground->PresentViewController(screen);
    AwaitAnswers();
    // The caller's time wins over the screen's own: 2 seconds make 120 steps, and a fraction of a
    // step is dropped.
    core::Frame::Step(kStep, int(options.Seconds.value_or(listed.Seconds) / kStep));
    AwaitAnswers();  // some requests are only sent once a screen is open
    render::Screen::SavePng(Target(listed.Name));
    sheet.Add(render::Screen::Picture());
    ground->DismissPresentedViewController(true);
    if (folder.OverMatch && &listed != &folder.Screens.back()) playMatch();  // screens may end the match
  }
  // A single screen has its own picture already. TakeShots lists the folder's picture by the same
  // rule.
  if (folder.Screens.size() > 1) sheet.SavePng(Target(folder.Name));
}

// Draws each folder in a process of its own, to use all cores: a process has only one screen.
void DrawSideBySide(std::span<const ui::ScreenFolder> folders, const ShotOptions& options) {
  bool allDrawn = true;
  // Takes whichever child ends next. The status is 0 only after _exit(0), so a child killed by a
  // signal counts as a failure too.
  const auto await = [&] {
    int status = 0;
    wait(&status);
    allDrawn &= status == 0;
  };
  size_t running = 0;
  for (const ui::ScreenFolder& folder : folders) {
    // At most one child per core runs at a time. hardware_concurrency may return 0 if the number
    // is unknown, hence the lower bound of 1.
    if (running == std::max(1u, std::thread::hardware_concurrency())) {
      await();
      --running;
    }
    const pid_t child = fork();
    if (child < 0) throw core::InvalidOperation("no process can be started to draw in");
    ++running;
    if (child > 0) continue;
    try {
      Draw(folder, options);
      // The child must end here: if it went on with the loop, it would start children itself.
      // _exit also skips the exit handlers and buffered output inherited from the parent.
      _exit(0);
    } catch (const std::exception& error) {
      std::cerr << folder.Name << ": " << error.what() << std::endl;
      _exit(1);
    }
  }
  while (running-- > 0) await();
  // Thrown after the last child has ended, so one failed folder doesn't cost the pictures of the
  // others.
  if (!allDrawn) throw core::InvalidOperation("not all screens could be drawn");
}

}  // namespace

std::vector<std::filesystem::path> TakeShots(const ShotOptions& options) {
  // The empty name is there just to get at the folder that Target puts files in.
  std::filesystem::create_directories(Target("").parent_path());
  if (options.Name.ends_with("_bag")) {
    render::Device device({.title = "Rudara"});
    const auto picture = ui::DrawBagPicture(options.Name, std::min(options.Width, options.Height));
    picture->SavePng(Target(options.Name));
    return {Target(options.Name)};
  }

  std::vector<ui::ScreenFolder> chosen;
  std::string names;
  const auto offer = [&](const ui::ScreenFolder& folder) {
    names += "\n  " + std::string(folder.Name) + ":";
    if (options.Name == "all" || options.Name == folder.Name) chosen.push_back(folder);
    for (const ui::ListedScreen& screen : folder.Screens) {
      names += " " + std::string(screen.Name);
      // Wraps the one screen in a folder that keeps the name and flags of its own, so Draw gives
      // it the same match behind it as when the whole folder is drawn.
      if (options.Name == screen.Name)
        chosen.push_back({folder.Name, {&screen, 1}, folder.OverMatch, folder.HasScene});
    }
  };
  offer(kCourt);
  for (const ui::ScreenFolder* folder : ui::ScreenFolders()) offer(*folder);
  if (const ui::ScreenFolder* folder = DeveloperScreens()) offer(*folder);
  if (chosen.empty()) throw core::Argument("there is no screen " + options.Name + ", only" + names);

  if (chosen.size() > 1)
    DrawSideBySide(chosen, options);
  else
    Draw(chosen.front(), options);

  std::vector<std::filesystem::path> files;
  for (const ui::ScreenFolder& folder : chosen) {
    for (const ui::ListedScreen& screen : folder.Screens) files.push_back(Target(screen.Name));
    if (folder.Screens.size() != 1) files.push_back(Target(folder.Name));
  }
  // Draw deletes a screen's old picture before it tries to make the screen, so skipped screens
  // have no file and drop out here.
  std::erase_if(files, [](const std::filesystem::path& file) { return !exists(file); });
  if (files.empty()) throw core::InvalidOperation(options.Name + " can't be drawn for this player");
  return files;
}

}  // namespace app
