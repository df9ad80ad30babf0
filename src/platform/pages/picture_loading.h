#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"
#include "engine/render/gif.h"

namespace platform {

// A picture that a page names: a web address, or a file in the page's own folder. What can't be had is a
// core::InvalidOperation.
core::Task<std::string> LoadPictureFile(std::string location, std::filesystem::path folder);

// "http://a.example/b/c.png?d=1" is kept as "b-c.png". Empty: it can't be, or needn't.
std::string NameOfWebPicture(const std::string& location);

using PictureFrames = std::vector<render::AnimationFrame>;
core::Task<PictureFrames> DecodePicture(core::Workers& workers, std::string file, std::string name);

}  // namespace platform
