/*
 * Passes on measured values in two ways: as a compact binary file and as a live panel on the
 * screen. In both, PreLumettaTick opens a frame and the AddFloat calls after it supply the values.
 * The file has no names or counts within a frame, so the layout must be written once before the
 * first tick. Both streamers build their canvas on a tick, with the helpers below.
 */
#include "foundation/client/lumetta/streamers.h"

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace foundation {

namespace {

constexpr float kRow = 34;

ui::Canvas& CreateOverlay(const char* name) {
  constexpr float depth = 1000;  // over all other canvases
  return ui::Canvas::Create(name, depth);
}

ui::RectTransform& AddPanel(ui::Canvas& canvas) {
  ui::RectTransform& panel = ui::RectTransform::Create("Readings", &canvas.GetTransform());
  auto& background = panel.GetObject().Add<ui::Image>();
  background.surface = ui::Surface(core::Color{0.25f, 0.25f, 0.25f, 0.75f});
  // Lets touches through to the game underneath.
  background.takesTouches = false;
  return panel;
}

// Each column fills the whole panel, so names on the left and values on the right share the same
// rows.
ui::Text& AddColumn(ui::RectTransform& panel, const char* name, ui::Align align) {
  ui::RectTransform& rect = ui::RectTransform::Create(name, &panel);
  rect.Fill();
  auto& text = rect.GetObject().Add<ui::Text>();
  text.SetStyle({.size = kRow * 0.7f,
                 .leastScale = 1,
                 .cut = false,
                 .align = align,
                 .verticalAlign = ui::VerticalAlign::Top});
  return text;
}

}  // namespace

LumettaProfilingStreamer::LumettaProfilingStreamer(const std::filesystem::path& file)
    : _file(file, std::ios::binary) {
  if (!_file) throw core::InvalidOperation("readings can't be written to " + file.string());
  logging::Information("[Lumetta] Writing profile results to {file}", {file.string()});
}

LumettaProfilingStreamer::~LumettaProfilingStreamer() {
  if (_notice) _notice->GetObject().Destroy();
}

// The flush comes before the new frame's first byte, so it hands over the complete previous frame.
void LumettaProfilingStreamer::PreLumettaTick() {
  constexpr float width = 330, edge = 16;
  _file.flush();  // the file isn't closed when the program ends
  Write(uint8_t{0});
  if (_notice) return;
  _notice = &CreateOverlay("Lumetta Profiling");
  ui::RectTransform& panel = AddPanel(*_notice);
  panel.SetAnchors({0, 0}, {0, 0});
  panel.SetOffsets({edge, edge}, {edge + width, edge + kRow});
  AddColumn(panel, "Notice", ui::Align::Center).SetText("Lumetta Profiling Active");
}

// The order of the loggers is what tells a reader which value in a frame belongs to whom.
void LumettaProfilingStreamer::RecordDataLayout(const std::vector<LumettaLogger>& loggers) {
  Write(int32_t(loggers.size()));
  for (const LumettaLogger& logger : loggers) WriteText(logger.Name);
}

// A length of 300 is written as 172 (its low 7 bits, 44, plus 128) and then 2. Bytes outside ASCII
// each become '?', which keeps the length right.
void LumettaProfilingStreamer::WriteText(std::string_view text) {
  size_t length = text.size();
  for (; length >= 128; length >>= 7) Write(uint8_t(length | 128));
  Write(uint8_t(length));
  for (const char c : text) Write(uint8_t(c) < 128 ? c : '?');
}

// Starts and stops write the same bytes, so a reader can tell them apart only by their order.
void LumettaProfilingStreamer::WriteMarker(std::string_view name) {
  Write(uint8_t{1});
  WriteText(name);
}

// Shows the values of the tick before, as the new ones arrive after this call.
void LumettaDebugStreamer::PreLumettaTick() {
  constexpr float margin = 10;
  const size_t rows = _markers.size() + _latestReadings.size() + 2;
  if (!_names) {
    ui::RectTransform& panel = AddPanel(CreateOverlay("Lumetta"));
    panel.SetAnchors({0, 1}, {0.5f, 1});
    _names = &AddColumn(panel, "Names", ui::Align::Left);
    _values = &AddColumn(panel, "Values", ui::Align::Right);
  }
  auto& place = static_cast<ui::RectTransform&>(*_names->GetTransform().Parent());
  // One marker and three readings make 6 rows with the two headings: the panel reaches from 10 to
  // 6 * 34 + 10 = 214 below the top.
  place.SetOffsets({margin, -float(rows) * kRow - margin}, {0, -margin});
  // The values start with one line break for each marker and heading, which puts the first number
  // beside the first reading's name.
  std::string names = "Markers\n", values(_markers.size() + 2, '\n');
  for (const std::string& marker : _markers) names += marker + "\n";
  names += "Latest Readings\n";
  for (const auto& [name, value] : _latestReadings) {
    names += name + "\n";
    // The longest float takes 45 characters with its sign, decimals and line break, so 48 are
    // enough.
    std::array<char, 48> text;
    std::snprintf(text.data(), text.size(), "%.3f\n", double(value));
    values += text.data();
  }
  _names->SetText(names);
  _values->SetText(values);
}

}  // namespace foundation
