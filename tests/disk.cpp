#include <sys/statvfs.h>
#include <unistd.h>

// In test programs, these replace the system's functions. Other programs, also those that tests start, use the
// disk as it is.

// No test needs its files after a power failure.
extern "C" int fsync(int) { return 0; }
extern "C" int fdatasync(int) { return 0; }

// Reports a disk with plenty of room. Tests write little, but the back end refuses much when a disk gets
// full, and the disk for temporary files may be small.
extern "C" int statvfs(const char*, struct statvfs* disk) noexcept {
  *disk = {};
  disk->f_bsize = disk->f_frsize = 4096;
  disk->f_blocks = disk->f_bfree = disk->f_bavail = 1 << 28;
  return 0;
}
