#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"
#include "engine/render/gif.h"

namespace platform {

// Returns the content of a picture that a page names, from the web or from a file in the page's own folder.
// Throws core::InvalidOperation if that fails.
core::Task<std::string> LoadPictureFile(std::string location, std::filesystem::path folder);

// Returns the name under which a picture from the web is kept: "b-c.png" for "http://a.example/b/c.png?d=1".
// Empty if it can't be kept, or isn't from the web.
std::string NameOfWebPicture(const std::string& location);

using PictureFrames = std::vector<render::AnimationFrame>;
core::Task<PictureFrames> DecodePicture(core::Workers& workers, std::string file, std::string name);

}  // namespace platform
