#pragma once

#include <fstream>

#include "engine/core/ref.h"
#include "foundation/client/lumetta/lumetta.h"

namespace ui {
class Canvas;
class Text;
}  // namespace ui

namespace foundation {

// Writes every value into a file, for tools that examine a whole session. Numbers are little-endian. A text
// is its length in groups of 7 bits, the lowest first, followed by its characters. The file has:
//
//   int32 and texts: the number of loggers, and their names
//   byte 0 and float32s: a frame, with one value of each logger
//   byte 1 and a text: the start or stop of a marker
class LumettaProfilingStreamer final : public ILumettaStreamer {
 public:
  // Throws core::InvalidOperation if the file can't be written.
  explicit LumettaProfilingStreamer(const std::filesystem::path& file);
  ~LumettaProfilingStreamer() override;

  void RecordDataLayout(const std::vector<LumettaLogger>& loggers) override;
  void PreLumettaTick() override;
  void AddFloat(const LumettaLogger&, float value) override { Write(value); }
  void StartMarker(const std::string& name) override { WriteMarker(name); }
  void StopMarker(const std::string& name) override { WriteMarker(name); }

 private:
  template <class T>
  void Write(T value) {
    static_assert(std::endian::native == std::endian::little);
    _file.write(reinterpret_cast<const char*>(&value), sizeof value);
  }
  void WriteText(std::string_view text);
  void WriteMarker(std::string_view name);

  std::ofstream _file;
  core::Ref<ui::Canvas> _notice;  // tells the player that a measurement is running
};

// Shows what was measured last, and which markers run, over everything else.
class LumettaDebugStreamer final : public ILumettaStreamer {
 public:
  void PreLumettaTick() override;
  void AddFloat(const LumettaLogger& logger, float value) override { _latestReadings[logger.Name] = value; }
  void StartMarker(const std::string& name) override { _markers.push_back(name); }
  void StopMarker(const std::string& name) override { std::erase(_markers, name); }

 private:
  std::vector<std::string> _markers;
  core::OrderedMap<std::string, float> _latestReadings;
  core::Ref<ui::Text> _names, _values;  // destroyed with the scene that was open
};

}  // namespace foundation
