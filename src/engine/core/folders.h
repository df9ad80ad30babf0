#pragma once

namespace core {

// The folders for files that come with the program, and for files that it writes.
class Folders {
 public:
  // $RUDARA_CONTENT, or the folder "content" nearest above the program or the working folder.
  static std::filesystem::path Content();

  // $RUDARA_DATA, or "data" beside the content: each installation has its own. Closed to other users.
  static std::filesystem::path Data();

  static void SetData(std::filesystem::path folder);  // for tests, before anything is read from the old one
};

}  // namespace core
