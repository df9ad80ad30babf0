# External libraries. Each line names what a unit may put into LIBS; the Debian packages that
# bring them stand in tools/packages.txt, which ./check and ./play install from.

find_package(OpenSSL REQUIRED COMPONENTS Crypto SSL)  # hashes, random bytes, secure connections
find_package(ICU REQUIRED COMPONENTS uc i18n)     # properties of characters, names of months
find_package(Freetype REQUIRED)                   # shapes of letters; also draws the icons

if(RUDARA_TESTS)
  find_package(GTest REQUIRED)
endif()
find_package(benchmark REQUIRED)
pkg_check_modules(ENET REQUIRED IMPORTED_TARGET libenet)  # reliable UDP

# By name only: the compiler flags in their package files would shut out the precompiled header.
set(SDL2_LIBS SDL2)     # window, touch, gamepad, sound
set(OPENGL_LIBS epoxy)
set(PROTOBUF_LIBS protobuf)   # messages between servers
set(GRPC_LIBS grpc++ grpc gpr absl_synchronization)
set(NATS_LIBS nats)
set(CURL_LIBS curl)
set(SQLITE_LIBS sqlite3)     # players and clubs
set(ZLIB_LIBS z)           # checksums, packed answers
set(ZIP_LIBS zip)            # archives
set(VIDEO_LIBS openh264)     # unpacks pictures
set(TEXT_LIBS Freetype::Freetype harfbuzz fribidi)   # letters, how they join, and their order
set(HTTP_SERVER_LIBS cpp-httplib)

find_program(PROTOC protoc REQUIRED)
find_program(GRPC_PLUGIN grpc_cpp_plugin REQUIRED)
