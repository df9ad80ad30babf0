/*
 * Turns the styled boxes of an HTML page into nested object configurations, ready to be drawn.
 * CreateObjectConfigs sends an ObjectReader through the tree, which makes an object for each drawn
 * tag and a covering label for text. Lengths stay shares of the parent or fixed pixels until
 * Within and PlaceWithin are given the parent's real size. Sizes and places that can't be read,
 * and contents outside the body, throw and so end the reading of the page, while bad colours,
 * rotations and alignments fall back to defaults. ObjectConfigViewer puts a finished configuration
 * into short words for debugging.
 */
#include "platform/pages/object_config.h"

#include "engine/core/log.h"
#include "engine/core/text.h"

namespace platform {
namespace {

bool IsGivenStyle(const std::string& value) {
  return !core::IsBlank(value) && value != "auto" && value != "none";
}

std::optional<float> ReadNumberWithout(std::string_view unit, std::string_view text) {
  // Removes the unit wherever it stands, so "50%" and "50 %" both give 50, and a number without a
  // unit is accepted too.
  const auto number = core::ParseNumber<float>(core::Trim(core::Replace(text, unit, "")));
  // NaN must be turned away here, as std::clamp would let it through. Infinite values end at the
  // limits.
  if (!number || std::isnan(*number)) return std::nullopt;
  return std::clamp(*number, -10'000.f, 10'000.f);
}

// Returns a share of the parent: "25%" gives 0.25 and "0" gives 0. An empty, "auto" or "none"
// place is no place, and other text throws.
std::optional<float> ReadOffset(const std::string& text) {
  if (!IsGivenStyle(text)) return std::nullopt;
  if (const auto percent = ReadNumberWithout("%", text)) return *percent / 100;
  throw core::Format("nothing can stand at \"" + text + "\": places are percentages");
}

// Reads "rotate(-2.5deg)". The sign changes, because styles count clockwise.
float ReadRotation(const std::string& transform) {
  constexpr std::string_view kRotate = "rotate(";
  const size_t start = transform.find(kRotate), end = transform.find("deg", start);
  // If "rotate(" is missing, `start` is npos and the search for "deg" from there finds nothing
  // either, so the object isn't turned.
  if (start == transform.npos || end == transform.npos) return 0;
  const size_t angle = start + kRotate.size();
  // "rotate(-2.5deg)" gives 2.5. An angle that is no number gives 0.
  return -ReadNumberWithout(" ", std::string_view(transform).substr(angle, end - angle)).value_or(0);
}

LabelConfig ReadLabel(const CssBox& box, std::string text) {
  LabelConfig label;
  label.Text = std::move(text);
  label.Font = box.ActualFont();
  label.Color = CssValueParser::TryGetColor(box.Color).value_or(core::Color::Black);
  label.TextShadow = box.TextShadows();
  const std::string horizontal = box.TextAlign.empty() ? "left" : box.TextAlign;
  // "baseline", like an empty style, counts as "top".
  const std::string vertical =
      box.VerticalAlign.empty() || box.VerticalAlign == "baseline" ? "top" : box.VerticalAlign;
  const std::map<std::string_view, ui::Align> across{
      {"left", ui::Align::Left}, {"center", ui::Align::Center}, {"right", ui::Align::Right}};
  const std::map<std::string_view, ui::VerticalAlign> down{{"top", ui::VerticalAlign::Top},
                                                           {"middle", ui::VerticalAlign::Middle},
                                                           {"bottom", ui::VerticalAlign::Bottom}};
  const auto x = across.find(horizontal);
  const auto y = down.find(vertical);
  // Both directions must be known, or neither is applied: an unknown horizontal value also
  // discards a valid "middle".
  if (x != across.end() && y != down.end()) {
    label.HorizontalAlignment = x->second;
    label.VerticalAlignment = y->second;
  } else {
    logging::Warning(
        "A page's text can't stand {horizontal} and {vertical}, so it begins at the upper left. It may stand "
        "left, center or right, and top, middle or bottom.",
        {horizontal, vertical});
  }
  return label;
}

class ObjectReader {
 public:
  explicit ObjectReader(CssCanvas view) : _view(view) {}

  std::list<ObjectConfig> Objects;

  // The content of elements that aren't drawn becomes top-level objects.
  void Read(const CssBox& box, ObjectConfig* parent) {
    // Must be set before anything is added, as Add refuses contents until the walk has met the
    // body.
    if (box.IsTag("body")) _hasBody = true;
    // Stays null for tags that aren't drawn, and the boxes inside them then have no parent. A div
    // in there moves to the top level, while bare text in there is dropped.
    ObjectConfig* made = nullptr;
    if (box.Tag()) {
      constexpr std::array<std::string_view, 13> kDrawn{"div", "a",  "p",      "span", "h1",    "h2",    "h3",
                                                        "h4",  "h5", "button", "img",  "timer", "source"};
      if (std::ranges::find(kDrawn, box.Tag()->Name) != kDrawn.end()) made = &Add(ReadElement(box), parent);
    } else if (const std::string text = box.WordsText(); parent && !core::IsBlank(text)) {
      // Text directly inside a custom element goes to its renderer instead of becoming a label. If
      // there are several pieces, the last one stays.
      if (parent->Custom) {
        parent->Custom->InternalText = text;
        return;
      }
      ObjectConfig covering;
      // A length of 1 is the whole parent, so the label is aligned within the entire element.
      covering.X.Size.Length = covering.Y.Size.Length = 1;
      covering.Label = ReadLabel(box, text);
      made = &Add(std::move(covering), parent);
    }
    for (const auto& inside : box.Boxes()) Read(*inside, made);
  }

 private:
  ObjectConfig& Add(ObjectConfig object, ObjectConfig* parent) {
    if (!_hasBody) throw core::Format("a page's contents belong into its body");
    // Returns the stored object, not the argument, because Read attaches the inner objects to it.
    return (parent ? parent->Objects : Objects).emplace_back(std::move(object));
  }

  AxisConfig ReadAxis(const std::string& start, const std::string& end, const std::string& size,
                      const std::string& maxSize, bool isAbsolute, bool isCentered) const {
    using enum AxisConfig::Side;
    AxisConfig axis;
    // "auto" takes the parent's full length. The next steps may shorten it.
    axis.Size = SizeLength::Parse(size == "auto" ? "100%" : size, _view);
    axis.MaxSize = SizeLength::Parse(maxSize, _view);
    // With a start of 25% and a size of 100%, the size becomes 1 - 0.25 = 0.75. A fixed size isn't
    // shortened.
    const auto offset = ReadOffset(start);
    if (offset && axis.Size.Type == LengthType::Percentage)  // the object mustn't reach beyond its parent
      axis.Size.Length = std::min(axis.Size.Length, 1 - *offset);
    // An absolute object is centred by the exact texts "0" and "0" at both ends, any other by its
    // alignment. Otherwise the start wins over the end, and the end counts for absolute objects
    // alone.
    if (isAbsolute ? start == "0" && end == "0" : isCentered) {
      axis.From = Middle;
    } else if (offset) {
      axis.Offset = *offset;
    } else if (const auto fromEnd = isAbsolute ? ReadOffset(end) : std::nullopt) {
      axis.From = End;
      axis.Offset = *fromEnd;
    }
    return axis;
  }

  std::string PictureOf(const CssBox& box) const {
    // A square view counts as upright here.
    const std::string& turned =
        _view.Height < _view.Width ? box.BackgroundImageLandscape : box.BackgroundImagePortrait;
    // A picture for both orientations wins over the one for the current orientation. The result is
    // empty if neither is given.
    return IsGivenStyle(box.BackgroundImage) ? box.BackgroundImage : IsGivenStyle(turned) ? turned : "";
  }

  ObjectConfig ReadElement(const CssBox& box) const {
    const HtmlTag& tag = *box.Tag();
    const bool isAbsolute = box.Position == "absolute";
    ObjectConfig object;
    object.TagName = tag.Name;
    // Four zeros stretch the object over its parent, whatever its width and height say. ReadAxis
    // would take the same zeros for centring.
    if (isAbsolute && box.Left == "0" && box.Right == "0" && box.Top == "0" && box.Bottom == "0") {
      object.X.Size.Length = object.Y.Size.Length = 1;
    } else {
      object.X =
          ReadAxis(box.Left, box.Right, box.Width, box.MaxWidth, isAbsolute, box.TextAlign == "center");
      object.Y =
          ReadAxis(box.Top, box.Bottom, box.Height, box.MaxHeight, isAbsolute, box.VerticalAlign == "middle");
    }
    object.Rotation = ReadRotation(box.Transform);

    const bool isButton = tag.Name == "a" || tag.Name == "button";
    // Returns early, so a custom element gets its size, place and rotation but no picture, button,
    // video or timer. Read fills in the text later, and elements inside are still read.
    if (tag.HasAttribute("custom-renderer")) {
      if (isButton) logging::Error("Custom renderers must NOT be used to render links and buttons.");
      object.Custom = CustomConfig{tag, ""};
      return object;
    }
    // A background picture wins over the source of an img. If the height is "auto", the renderer
    // derives it from the picture's proportions.
    if (const std::string picture = PictureOf(box); !picture.empty() || tag.Name == "img")
      object.Image = ImageConfig{picture.empty() ? box.Src() : picture, box.Height == "auto"};
    if (tag.Name == "source" && tag.TryGetAttribute("type").find("video") != std::string::npos)
      object.VideoUrl = box.Src();
    if (isButton) object.Button = ButtonConfig{box.HrefLink(), box.GetAttribute("id"), box.Disabled()};
    const auto isTimer = [](const auto& attribute) { return attribute.second == "timer"; };
    // A timer is a span or timer tag that has a class and at least one attribute, of any name,
    // whose value is exactly "timer".
    if ((tag.Name == "span" || tag.Name == "timer") && tag.HasAttribute("class") &&
        std::ranges::any_of(tag.Attributes, isTimer)) {
      // The text starts empty, because the renderer's countdown writes it.
      object.Label = ReadLabel(box, "");
      object.Label->Timer = TimerConfig{core::DateTime::Parse(tag.TryGetAttribute("endDateTime")),
                                        tag.TryGetAttribute("timerFormat") == "seconds",
                                        tag.TryGetAttribute("endTimeBehavior") == "hide"};
    }
    return object;
  }

  const CssCanvas _view;
  bool _hasBody = false;
};

}  // namespace

// "50%" becomes the share 0.5. With a view 2000 high, "50vh" becomes 0.5 * 2000 = 1000 fixed
// pixels. "vw" is measured by HundredVw, which may be less than the view's width. Text with none
// of these units, such as an empty one, gives a default length.
SizeLength SizeLength::Parse(std::string_view text, CssCanvas view) {
  const auto read = [&](std::string_view unit) {
    // The division by 100 serves all three units, as each of them counts hundredths.
    if (const auto number = ReadNumberWithout(unit, text)) return *number / 100;
    throw core::Format("\"" + std::string(text) + "\" is no size");
  };
  if (text.find('%') != text.npos) return {LengthType::Percentage, read("%")};
  if (text.find("vh") != text.npos) return {LengthType::Fixed, read("vh") * float(view.Height)};
  if (text.find("vw") != text.npos) return {LengthType::Fixed, read("vw") * float(view.HundredVw)};
  return {};
}

float SizeLength::Within(float parentLength) const {
  constexpr float kLongest = 100'000;  // for pages that ask for absurd sizes
  // Whole pixels: a third of 100 gives 33. Negative lengths, which stand for sizes not given,
  // become 0.
  return std::clamp(std::trunc(Type == LengthType::Fixed ? Length : Length * parentLength), 0.f, kLongest);
}

// In a parent of 400, an object of 100 stands at 150 if centred, and at 400 - 40 - 100 = 260 if it
// is 10% from the end. Centring ignores the offset and may give a negative place for an object
// larger than its parent. The other two stop at 0.
float AxisConfig::PlaceWithin(float parentLength, float ownLength) const {
  const float offset = std::trunc(Offset * parentLength);
  switch (From) {
    case Side::Middle: return (parentLength - ownLength) / 2;
    case Side::End: return std::max(0.f, parentLength - offset - ownLength);
    default: return std::max(0.f, offset);
  }
}

static std::string Rounded(float number, const char* unit) {
  char text[32];
  // Four significant digits are enough for reading: 33.3333 becomes "33.33".
  std::snprintf(text, sizeof text, "%.4g%s", double(number), unit);
  return text;
}

static std::string PlaceOf(const AxisConfig& axis) {
  // Nothing is written for an offset of 0, and centring is told by the alignment words instead.
  if (axis.From == AxisConfig::Side::Middle || axis.Offset == 0) return "";
  const std::string offset = Rounded(axis.Offset * 100, "%");
  return axis.From == AxisConfig::Side::End ? offset + " from the end" : offset;
}

static std::string WordsOf(const SizeLength& size) {
  // A negative length means that the page gave no size.
  if (size.Length < 0) return "";
  return size.Type == LengthType::Fixed ? Rounded(size.Length, "px") : Rounded(size.Length * 100, "%");
}

ObjectConfigViewer::ObjectConfigViewer(const ObjectConfig& config)
    : TagName(config.TagName),
      PositionX(PlaceOf(config.X)),
      PositionY(PlaceOf(config.Y)),
      SizeWidth(WordsOf(config.X.Size)),
      SizeHeight(WordsOf(config.Y.Size)),
      VerticalAlign(config.Y.From == AxisConfig::Side::Middle ? "middle" : ""),
      HorizontalAlign(config.X.From == AxisConfig::Side::Middle ? "center" : "") {
  // The order here is the order of the words in Components. A label counts either as "label" or as
  // "timer", never as both.
  const std::pair<bool, const char*> kinds[] = {
      {config.Custom.has_value(), "custom"},           {config.Image.has_value(), "image"},
      {config.VideoUrl.has_value(), "video"},          {config.Button.has_value(), "button"},
      {config.Label && !config.Label->Timer, "label"}, {config.Label && config.Label->Timer, "timer"}};
  for (const auto& [isThere, kind] : kinds)
    if (isThere) Components.emplace_back(kind);
}

// A link with a picture, 10% from the left and half as wide as its parent, reads "a image+button x
// 10% w 50%".
std::string ObjectConfigViewer::ToString() const {
  std::vector<std::string> words{TagName, core::Join(Components, "+")};
  const std::pair<const char*, const std::string&> values[] = {{"x ", PositionX},     {"y ", PositionY},
                                                               {"w ", SizeWidth},     {"h ", SizeHeight},
                                                               {"", HorizontalAlign}, {"", VerticalAlign}};
  for (const auto& [name, value] : values)
    if (!value.empty()) words.push_back(name + value);
  // The tag name or the components may be empty and would leave stray spaces in the joined text.
  std::erase(words, "");
  return core::Join(words, " ");
}

std::list<ObjectConfig> CreateObjectConfigs(const CssBox& page, CssCanvas view) {
  ObjectReader reader(view);
  // The root has no parent, so the first drawn elements go into the reader's own list.
  reader.Read(page, nullptr);
  // The list is a member of a local object, so without std::move it would be copied with the whole
  // tree.
  return std::move(reader.Objects);
}

}  // namespace platform
