#pragma once

#include "engine/device/clipboard.h"
#include "platform/pages/page_graphics.h"

namespace platform {

// The window or widget that shows a page, on systems with a mouse.
class PageControl {
 public:
  virtual ~PageControl() = default;

  virtual const PageGraphics& Graphics() const = 0;  // to measure the page with
  virtual device::IClipboard& Clipboard() = 0;
  virtual std::string Language() const = 0;  // "fr-CA"

  enum class MouseButton : uint8_t { Left, Right };
  virtual bool IsDown(MouseButton button) const = 0;

  enum class Cursor : uint8_t { Default, Hand, Text };
  virtual void SetCursor(Cursor cursor) = 0;

  struct MenuItem {
    std::string Text;  // empty: a separator
    bool IsEnabled = false;
    std::function<void()> OnClick;
  };
  virtual void ShowContextMenu(const std::vector<MenuItem>& items) = 0;

  virtual void DragOut(const std::string& html, const std::string& plainText) = 0;
  virtual void Copy(const std::string& html, const std::string& plainText) = 0;
  virtual void CopyImage(const render::Texture& image) = 0;
  virtual void SaveImage(const render::Texture& image, const std::string& fileName) = 0;
};

}  // namespace platform
