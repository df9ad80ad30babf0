/*
 * Fills all stamina parameters from the game content by key; none has a default here, so a new
 * field also needs its own read in this constructor.
 */
#include "match/simulation/config/stamina_parameters.h"

#include "match/simulation/config/content_reader.h"

namespace match {

StaminaParameters::StaminaParameters(const ContentReader& in)
    : StaminaRallyRecoverRatio(in.GetFloat("rallyRecoverRatio")),
      K(in.GetFloat("k")),
      RelaxedK(in.GetFloat("relaxedK")),
      ReceiveK(in.GetFloat("receiveK")),
      S(in.GetFloat("s")),
      M(in.GetFloat("m")),
      _speedHandicapCurve(in.GetCurve("speedByStamina")),
      _agilityHandicapCurve(in.GetCurve("agilityByStamina")) {}

}  // namespace match
