#pragma once

#include "engine/core/ordered_map.h"
#include "engine/core/rect.h"
#include "engine/render/texture.h"

// What a page tells its host (the code that shows it), and what it asks of the host.
namespace platform {

class CssData;

using HtmlAttributes = core::OrderedMap<std::string, std::string>;

enum class HtmlErrorType : int32_t {
  General,
  CssParsing,
  HtmlParsing,
  Image,
  Paint,
  Layout,
  KeyboardMouse,
  Iframe,
  ContextMenu
};
struct HtmlErrorEventArgs {
  HtmlErrorType Type;
  std::string Message;
};

// Thrown when a handler of LinkClicked fails. It reaches the code that has reported the click to the page.
class HtmlLinkClickedException final : public core::Error {
 public:
  using Error::Error;
};

struct HtmlLinkClickedEventArgs {
  const std::string& Link;
  const HtmlAttributes& Attributes;
  bool Handled = false;  // true: the page does nothing more about it
};

// The host may provide the style sheet, parsed or as text, or another address for it.
struct HtmlStylesheetLoadEventArgs {
  const std::string& Src;
  const HtmlAttributes& Attributes;
  std::string SetSrc, SetStyleSheet;
  std::shared_ptr<const CssData> SetStyleSheetData;
};

// The host's answer to a page that asks for a picture: another address, or the picture itself. If both are
// missing, the page shows no picture.
struct HtmlImageAnswer {
  std::string Path;
  std::shared_ptr<render::Texture> Image;
  core::Rect Rectangle;  // the part to be shown, in pixels from the upper left; an empty one: all of it
};

// Pages load their pictures themselves, unless a handler calls Callback, or sets Handled to call it later.
class HtmlImageLoadEventArgs {
 public:
  using HtmlImageLoadCallback = std::function<void(const HtmlImageAnswer&)>;
  HtmlImageLoadEventArgs(std::string src, const HtmlAttributes& attributes, HtmlImageLoadCallback callback)
      : Src(std::move(src)), Attributes(attributes), _callback(std::move(callback)) {}

  const std::string Src;
  const HtmlAttributes& Attributes;
  bool Handled = false;
  void Callback(const HtmlImageAnswer& answer) {
    Handled = true;
    _callback(answer);
  }

 private:
  const HtmlImageLoadCallback _callback;
};

}  // namespace platform
