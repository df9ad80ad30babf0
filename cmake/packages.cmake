# External libraries, by the names that units list under LIBS. Their Debian packages are in tools/packages.txt;
# ./check and ./play install them.

find_package(OpenSSL REQUIRED COMPONENTS Crypto SSL)  # hashes, random bytes, secure connections
find_package(ICU REQUIRED COMPONENTS uc i18n)     # properties of characters, names of months
find_package(Freetype REQUIRED)                   # letter shapes; also draws the icons

if(RUDARA_TESTS)
  find_package(GTest REQUIRED)
endif()
find_package(benchmark REQUIRED)
pkg_check_modules(ENET REQUIRED IMPORTED_TARGET libenet)  # reliable UDP

# Plain library names: with the compiler flags of their pkg-config files, units couldn't use the precompiled header.
set(SDL2_LIBS SDL2)     # window, touch, gamepad, sound
set(OPENGL_LIBS epoxy)
# Read PNG and JPEG files, and write PNG files. Some are linked statically, so players need no packages for them.
set(PICTURE_LIBS png -l:libturbojpeg.a -l:libstb.a)
set(PROTOBUF_LIBS protobuf)   # messages between servers
set(GRPC_LIBS grpc++ grpc gpr absl_synchronization)
set(NATS_LIBS nats)
set(CURL_LIBS curl)
set(SQLITE_LIBS sqlite3)     # players and clubs
set(ZLIB_LIBS z)           # checksums, compressed answers
set(ZIP_LIBS zip)            # archives
set(VIDEO_LIBS openh264)     # decodes frames
set(FONT_LIBS Freetype::Freetype harfbuzz)   # letter shapes, how letters join
set(BIDI_LIBS fribidi)       # right-to-left text
set(HTTP_SERVER_LIBS cpp-httplib)

find_program(PROTOC protoc REQUIRED)
find_program(GRPC_PLUGIN grpc_cpp_plugin REQUIRED)
