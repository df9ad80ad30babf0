#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/date_time.h"
#include "engine/ui/text_layout.h"
#include "platform/pages/css_box.h"

namespace platform {

enum class LengthType : uint8_t { Percentage, Fixed };  // Percentage: of the parent's length. Fixed: pixels

struct SizeLength {
  LengthType Type = LengthType::Percentage;
  float Length = -1;  // a share or pixels; below 0: not given

  // Reads "50%", "88vw" or "30vh". Other units count as not given.
  static SizeLength Parse(std::string_view text, CssCanvas view);
  float Within(float parentLength) const;  // in whole pixels; 0 when not given
};

// An object's place and size in its parent, in one direction: across or down.
struct AxisConfig {
  enum class Side : uint8_t { Start, Middle, End };
  Side From = Side::Start;
  float Offset = 0;  // from the side `From`, as a share of the parent's length
  SizeLength Size, MaxSize;

  float PlaceWithin(float parentLength, float ownLength) const;  // in pixels from the start
};

struct ImageConfig {
  std::string Location;    // a web address, or a file beside the page
  bool KeepRatio = false;  // the picture decides how high its object is
};

struct ButtonConfig {
  std::string Event;  // the link that a tap follows
  std::string Name;   // "trigger-offer-2" buys the second offer; with any other name, taps do nothing
  bool Disabled = false;
};

// Counts down to a moment, or for as long as the page's countdown takes.
struct TimerConfig {
  std::optional<core::DateTime> EndDateTime;  // in UTC
  bool IsPlain = false;                       // "125" in place of "2m 5s"
  bool HidesAtEnd = false;                    // hides the whole element when time is up
};

struct LabelConfig {
  std::string Text;
  std::optional<TimerConfig> Timer;  // shown in place of `Text`
  RFont Font;
  core::Color Color;
  std::optional<RTextShadow> TextShadow;
  ui::Align HorizontalAlignment = ui::Align::Left;
  ui::VerticalAlign VerticalAlignment = ui::VerticalAlign::Top;
};

// An element that one of PageLooks::CustomRenderers draws.
struct CustomConfig {
  HtmlTag Tag;
  std::string InternalText;
  std::string CustomRendererKey() const { return Tag.TryGetAttribute("custom-renderer"); }
};

// A rectangle of a page, and what it shows.
struct ObjectConfig {
  std::string TagName;  // empty for texts
  AxisConfig X, Y;
  float Rotation = 0;  // in degrees, counterclockwise
  std::optional<ImageConfig> Image;
  std::optional<std::string> VideoUrl;
  std::optional<ButtonConfig> Button;
  std::optional<LabelConfig> Label;
  std::optional<CustomConfig> Custom;  // if set, the four above are empty
  std::list<ObjectConfig> Objects;     // the objects inside; later ones are in front
};

// An ObjectConfig in words, for developers. In the renderer's debug mode, each drawn object has one.
struct ObjectConfigViewer final : core::Behaviour {
  explicit ObjectConfigViewer(const ObjectConfig& config);
  std::string ToString() const;  // leaves out empty members

  std::string TagName;
  std::vector<std::string> Components;  // "image", "button"
  std::string PositionX, PositionY, SizeWidth, SizeHeight, VerticalAlign, HorizontalAlign;
};

// Returns what a page shows in a view of this size: simple elements, each at a place of its own. Nothing
// flows as it does in a browser. Throws core::Format if it can't tell where something belongs.
std::list<ObjectConfig> CreateObjectConfigs(const CssBox& page, CssCanvas view);

}  // namespace platform
