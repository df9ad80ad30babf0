#include <unistd.h>

// In test programs, these replace the system's functions: no test needs its files after a power failure. Other
// programs, also those that tests start, wait until the disk has their data.
extern "C" int fsync(int) { return 0; }
extern "C" int fdatasync(int) { return 0; }
