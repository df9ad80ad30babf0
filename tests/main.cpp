#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

// The main function of all test programs.
int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);

  // Some tests open hundreds of connections at once. A usual login's limit on open files is too low for that.
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);

  // Others may run the same tests meanwhile, so each process has its own temporary files and data folder.
  std::string folder = (std::filesystem::temp_directory_path() / "rudara-tests-XXXXXX").string();
  if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder: " + folder);
  setenv("TMPDIR", folder.c_str(), 1);
  setenv("RUDARA_DATA", (folder + "/data").c_str(), 1);

  const int result = RUN_ALL_TESTS();
  std::error_code error;
  if (result == 0) std::filesystem::remove_all(folder, error);  // failures name pictures to look at
  return result;
}
