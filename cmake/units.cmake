# All units, from the lowest layer to the highest. A unit may include itself, the units it USES, and those that they
# use in turn; ./check fails on any other include.

set(RUDARA_UNITS
    engine/core engine/http engine/render engine/video engine/ui engine/animation engine/audio engine/input engine/physics engine/device
    foundation analytics/catalog configuration foundation/client platform/api platform/modules platform/device platform/identity platform/http
    platform/telemetry platform/logger platform/pages platform/popups platform/rules
    match/ecs match/netcode/messages match/simulation/trajectory match/model match/simulation match/rules
    metagame/model
    match/serializer match/assembly/data match/netcode match/bullseye match/assembly
    protos cluster net/stream net/tarrow net/metagame net/mqtt platform net/storage net/metrics net server/config server/host server/remote
    metagame/caches metagame/requests liveops/api metagame/regions analytics metagame/inventory metagame/player metagame/clubs metagame/chat metagame/reports metagame/progress metagame/tower
    metagame/events metagame/shop metagame/matchmaking metagame/social metagame/rewards metagame metagame/matches assets/bundles assets backend
    presentation modes ui/theme ui/art ui/sound ui/framework ui/kit assets/factories ui/cards ui/support ui/screens liveops session devtools app/server app)

# The stand-in for a game engine.
unit(engine/core)
unit(engine/http USES engine/core LIBS ${CURL_LIBS})
unit(engine/device USES engine/http LIBS OpenSSL::Crypto)
unit(engine/animation USES engine/core)
unit(engine/physics USES engine/core)
unit(engine/input USES engine/core LIBS ${SDL2_LIBS})
unit(engine/audio USES engine/core LIBS ${SDL2_LIBS})
unit(engine/render USES engine/core engine/animation LIBS ${SDL2_LIBS} ${OPENGL_LIBS} ${FONT_LIBS} ${PICTURE_LIBS})
unit(engine/video USES engine/audio engine/http engine/render LIBS ${VIDEO_LIBS})
unit(engine/ui USES engine/core engine/input engine/animation engine/render LIBS ${BIDI_LIBS})

# General helpers, settings and platform services.
unit(foundation USES engine/core engine/device engine/http LIBS OpenSSL::Crypto ICU::uc)
unit(configuration USES foundation)  # settings for operators and developers
unit(foundation/client USES configuration engine/ui)  # helpers that only the game itself needs
unit(analytics/catalog USES foundation TEST_LIBS ${PROTOBUF_LIBS})  # schemas of typed analytics events
event_catalog(analytics_catalog src/analytics/catalog)
if(RUDARA_TESTS)
  event_catalog(analytics_catalog_tests tests/analytics/catalog)
endif()
unit(platform/api USES analytics/catalog LIBS ${PROTOBUF_LIBS})
unit(platform/modules USES engine/core engine/device platform/api foundation)
unit(platform/device USES platform/modules)
unit(platform/identity USES platform/device)
unit(platform/http USES platform/modules TEST_LIBS protos ${HTTP_SERVER_LIBS})
unit(platform/telemetry USES platform/http)
unit(platform/logger USES platform/api foundation)
unit(platform/pages USES foundation/client engine/video TEST_LIBS ${HTTP_SERVER_LIBS})  # web pages, drawn like the game's own screens
unit(platform/popups USES platform/pages platform/modules TEST_LIBS backend)
unit(platform/rules USES platform/popups configuration LIBS ICU::i18n TEST_LIBS backend platform net_metagame)

# The match, the network, the metagame, servers and the back end. None of these may use presentation or screens.
unit(match/ecs USES engine/core)
if(RUDARA_TESTS)
  generated_model(match_ecs_tests tests/match/ecs/catalogue match/ecs/world ecs_test)
endif()
unit(match/netcode/messages USES engine/core)
unit(match/simulation/trajectory USES engine/core)
unit(match/model USES match/ecs match/netcode/messages match/simulation/trajectory configuration)
generated_model(match_model src/match/model/catalogue match/model match)
unit(match/serializer USES match/model)
generated_snapshots(match_serializer src/match/model/catalogue match/serializer match)
unit(match/simulation USES match/serializer platform/modules)
unit(match/rules USES match/simulation)
unit(metagame/model USES match/simulation TEST_LIBS backend)
unit(match/assembly/data USES match/simulation)
unit(match/netcode USES match/rules match/assembly/data)
unit(net/storage USES foundation TEST_LIBS backend)
unit(net/metrics USES foundation TEST_LIBS backend)
unit(net USES net/metrics match/netcode/messages foundation platform/modules LIBS PkgConfig::ENET)
schemas(protos)
unit(net/stream USES engine/core LIBS OpenSSL::SSL)
unit(net/tarrow USES net/stream foundation LIBS ${ZLIB_LIBS} TEST_LIBS protos)
unit(net/metagame USES net/tarrow platform/modules)
unit(net/mqtt USES net/stream)
unit(platform USES platform/identity platform/telemetry platform/logger platform/rules net/metagame net/mqtt LIBS ${ZIP_LIBS} TEST_LIBS backend)
unit(metagame/caches USES metagame/model)
unit(metagame/requests USES configuration)
unit(liveops/api USES metagame/model metagame/requests)
unit(metagame/regions USES metagame/caches net/metagame)
unit(match/bullseye USES match/netcode)
unit(match/assembly USES match/bullseye metagame/model)
unit(metagame/tower USES engine/core)
unit(analytics USES platform net/metagame metagame/tower foundation/client match/assembly metagame/regions metagame/requests)  # below all units that report events
unit(metagame/inventory USES metagame/caches net/metagame TEST_LIBS backend metagame_rewards)
unit(metagame/player USES metagame/inventory analytics TEST_LIBS backend metagame_rewards)
unit(metagame/clubs USES metagame/player TEST_LIBS backend)
unit(metagame/reports USES platform/api platform/modules)
unit(metagame/progress USES metagame/player metagame/inventory TEST_LIBS backend metagame_rewards)
unit(metagame/events USES metagame/tower metagame/progress metagame/regions liveops/api TEST_LIBS backend metagame_rewards)
unit(metagame/shop USES metagame/events TEST_LIBS backend metagame_rewards)
unit(metagame/matchmaking USES metagame/regions match/assembly net TEST_LIBS backend)
unit(metagame/social USES metagame/clubs metagame/matchmaking TEST_LIBS backend)
unit(metagame/rewards USES metagame/shop TEST_LIBS backend)
unit(metagame/chat USES metagame/clubs net/mqtt TEST_LIBS backend)
unit(metagame USES metagame/rewards metagame/matchmaking metagame/social metagame/chat metagame/regions match/netcode TEST_LIBS backend)
unit(metagame/matches USES metagame TEST_LIBS backend server_host)
unit(cluster USES foundation protos LIBS ${NATS_LIBS} ${CURL_LIBS})
unit(server/config USES cluster match/netcode/messages)
unit(server/host USES match/assembly net net/metagame cluster TEST_LIBS ${HTTP_SERVER_LIBS})
unit(server/remote USES server/host server/config TEST_LIBS ${HTTP_SERVER_LIBS})
unit(assets/bundles USES configuration platform/modules LIBS ${ZLIB_LIBS} TEST_LIBS backend)
unit(backend USES match/rules metagame/model metagame/tower assets/bundles net/metagame net/mqtt cluster LIBS ${HTTP_SERVER_LIBS} ${SQLITE_LIBS} ICU::i18n TEST_PROCESSES 3)

# What players see.
unit(assets USES engine/render)
unit(ui/theme USES engine/ui)
unit(ui/art USES ui/theme)
unit(ui/sound USES foundation/client engine/audio platform/modules)
unit(ui/framework USES foundation/client ui/sound)
unit(ui/kit USES ui/framework ui/art platform/modules platform/pages LIBS ICU::i18n TEST_LIBS backend)
unit(assets/factories USES assets/bundles assets metagame/caches ui/kit TEST_LIBS backend)
unit(ui/cards USES assets/factories match/assembly/data)
unit(ui/support USES ui/kit LIBS ICU::uc TEST_LIBS backend)
unit(presentation USES match/assembly net/storage ui/cards engine/audio engine/physics engine/video)
unit(modes USES presentation analytics)
unit(ui/screens USES metagame metagame/matches analytics assets/bundles modes ui/support liveops/api metagame/reports TEST_LIBS session TEST_PROCESSES 4)

unit(liveops USES ui/screens platform/popups platform/rules TEST_LIBS session)
unit(session USES analytics ui/screens platform backend liveops TEST_PROCESSES 3)
unit(devtools USES session TEST_LIBS backend)  # developers' tools in the running game
if(RUDARA_DEVTOOLS)
  target_compile_definitions(devtools INTERFACE RUDARA_DEVTOOLS)
endif()
unit(app/server USES server/remote TEST_LIBS backend)  # runs without a screen, so it links no rendering
unit(app USES devtools session ui/screens metagame/matches metagame/matchmaking app/server backend platform TEST_PROCESSES 6)
program(rudara app)
program(rudara-server app app/server)
program(rudara-backend app backend)
if(NOT RUDARA_DEVTOOLS)
  # Makes the folder that players get. Games read most of the metagame's documents for matches on the device.
  install(TARGETS rudara DESTINATION .)
  install(DIRECTORY content DESTINATION . PATTERN redemption_codes.json* EXCLUDE)
  # The licence of a library that is linked into rudara.
  install(FILES /usr/share/doc/libturbojpeg0-dev/copyright DESTINATION . RENAME libjpeg-turbo.txt)
endif()
if(RUDARA_TESTS)
  add_dependencies(app_tests rudara rudara-server rudara-backend)  # the tests start these programs
  add_dependencies(app_server_tests rudara-server)
  add_test(NAME rudara_plays_a_match COMMAND rudara --headless --seed 3 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  add_test(NAME rudara_draws_its_screens COMMAND rudara shot all WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  foreach(test rudara_plays_a_match rudara_draws_its_screens)
    test_environment(${test} RUDARA_DATA=${CMAKE_BINARY_DIR}/test_data/${test})  # not the player's data folder
  endforeach()
  set_tests_properties(rudara_draws_its_screens PROPERTIES COST 1000)
endif()
