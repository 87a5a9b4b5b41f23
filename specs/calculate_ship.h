#pragma once
// A ship as it fights: its specification after level, completeness and ten layers of bonuses, its squadrons,
// and a battle score. Every screen, every battle and the back end build one, each by the context that it
// needs, so that a ship has the same numbers everywhere. A set-up starts from the catalogue and makes new
// results; a specification handed out earlier is never changed behind its holder.

#include <optional>

#include "core/records/ranked.h"
#include "specs/battle_score.h"
#include "specs/buff_layer.h"

class O_CalculateShip {
public:
	Ref<PossessionShip> m_PossessionShip;
	bool m_Leader = false;
	int m_LineX = 0, m_LineY = 0; // place in the formation, -1 outside one
	float m_CompletenessFactor = 1;
	Ref<O_ShipSpecStatus> m_ShipSpecStatus;
	std::vector<Ref<O_AircraftSpecStatus>> m_SquadronSpecStatus;
	int m_BattleScore = 0; // the sum of the six below
	int m_DurabilityScore = 0, m_GunScore = 0, m_SpeedScore = 0, m_TorpedoScore = 0, m_AircraftScore = 0, m_AAScore = 0;

	bool TestModernization = false; // developers: random modules in place of the ship's own

	// The bonuses, in the order in which they apply.
	O_ModuleValue mv_Part, mv_Camouflage, mv_NationalFlag, mv_SignalFlag, mv_WarEffort, mv_Modernization, mv_Consumable, mv_Crew,
	        mv_Commander, mv_Synerge;

	O_CalculateShip() = default;
	// Shares the owned ship, copies the results; the layers stay with the original.
	O_CalculateShip(const O_CalculateShip &origin);
	O_CalculateShip &operator=(const O_CalculateShip &) = delete;
	// A new record with a copy of the specification and nothing else.
	Ref<O_CalculateShip> Clone() const;

	// --- In port.
	void SetData(const Ref<PossessionShip> &possessionShip);
	// Ship `num` of an owned fleet that is about to sail; m_PossessionShip is that ship already.
	void SetData(const FleetData &fleetData, int num, const std::vector<std::string> &consumableIndex,
	             const std::vector<int> &consumableLevel, const std::vector<std::string> &synergyIndex,
	             const std::vector<int> &synergyStack);
	void SetData(const PvpFleetInfo &battlePVP, int num, const std::vector<std::string> &synergeIndex,
	             const std::vector<int> &synergeStack);
	// An enemy, as a stage layout rates it.
	void SetData(const std::string &index, int level, float survivabilityRate, float damageRate, float scaleFactor);

	// --- At the start of a battle: the results are in scene units, the score is not touched by that.
	void SetGameData(int num, float scaleFactor); // of the fleet in the battle record that is held
	void SetGameData(const PvpFleetInfo &battlePVP, int num, const std::vector<std::string> &synergeIndex,
	                 const std::vector<int> &synergeStack, float scaleFactor);
	void SetGameData(const std::string &index, int level, float survivabilityRate, float damageRate, float scaleFactor);

	// During a battle: again from the catalogue's entry, with the layers of the start and the strain on the hull.
	void SetShipSpec_Ingame(const O_ShipSpecStatus &origin);
	// A ship type as the catalogue shows it, without any bonus.
	Ref<O_ShipSpecStatus> SetShipSpecOrigin(const std::string &index, int level, int completeness);

	int GetShipBattleScore() const { return m_BattleScore; }

	struct Layer {
		const char *name;
		O_ModuleValue O_CalculateShip::*lines;
	};
	static const std::array<Layer, 10> kLayers;
	// Lets one layer change a specification of this ship or of one of its squadrons.
	template<class Spec>
	void ApplyLayer(const Layer &layer, Spec &spec, LayerOrigin &origin) const;

private:
	struct Sources;

	void TakePlace(const FleetData &fleet, int num);
	Sources OwnedSources() const;
	Sources TakeFromSnapshot(const PvpFleetInfo &fleet, int num, const std::vector<std::string> &synergies,
	                         const std::vector<int> &stacks);
	void CalculateOwned(const Sources &sources);
	void CalculateEnemy(const std::string &index, int level, float survivabilityRate, float damageRate,
	                    std::optional<float> squadronScale);
	void SetModuleValue(const Sources &sources);
	void SetShipSpec(const std::string &index, int level);
	Ref<O_AircraftSpecStatus> MakeSquadron(const O_AircraftSpecStatus &entry, std::optional<float> sceneScale) const;
	template<class Spec>
	void ApplyLayers(Spec &spec) const;
	void SetBattleScore(int level);
};
