#pragma once
// The numbers of one unit on the fortress map. They are condensed once from the ships of a fleet's snapshot, and the
// map works on them alone: hits and naval battles change CurrentStatus, nothing else. A copy can take a hit on trial.

#include "core/game.h"
#include "core/records/ranked.h"

class O_CalculateShip;
struct O_AircraftSpecStatus;
struct O_FlightDeckSpec;
struct O_ShipSpecStatus;

class UnitSpecStatus_PVE {
public:
	enum class UnitSpecStatus_UnitType { Base, Fortress, CoastGun, Radar, Airport, Drydock, Fleet, Torpedo, F, T, D };
	using Ships = std::vector<const O_ShipSpecStatus *>;
	using BattleOutcome = std::vector<int>; // by slot, what each ship has left; 0: she is lost

	struct UnitSpecStatus_Hull {
		int Survivability = 0, Armor = 0;
		float Maneuverability = 0, Deception = 0, TorpedoDefense = 0, FireResistance = 0, FloodResistance = 0;
		float DamageControlPerSec = 0;
		void SetData(const Ships &ships);
	};

	struct UnitSpecStatus_Weapon {
		int Capacity = 0;
		float Speed = 0, Range = 0;
		int Damage = 0, Penetration = 0;
		float Precision = 0, FireChance = 0, FloodChance = 0;
		bool UseCheck = false;
		void SetData_MainGun(const Ships &ships);
		void SetData_AAGun(const Ships &ships);
		void SetData_Torpedo(const Ships &ships);
	};

	// One entry for each kind of gun on each ship.
	struct UnitSpecStatus_Weapon_N {
		bool UseCheck = false;
		float Range = 0;
		std::vector<int> Damage, Penetration;
		std::vector<float> Precision, Accuracy;
		float FireChance = 0;
		void SetData_MainGun(const Ships &ships);
		void SetData_SecondaryGun(const Ships &ships);
		int TotalDamage() const;
	};

	struct UnitSpecStatus_FlightDeck {
		int HangarCapacity = 0, AirControlCapacity = 0;
		float RearmamentPerMin = 0;
		int TorpedoBomberSquadron = 0, DiveBomberSquadron = 0, FighterSquadron = 0;
		bool UseCheck = false;
		void SetData(const O_FlightDeckSpec &deck);
	};

	struct UnitSpecStatus_Aircraft {
		int DetectRange = 0;
		std::string Category; // "T", "D" or "F"; empty: the unit has none
		int SquadronCount = 0, MaxSquadronCount = 0;
		int Survivability = 0, MaxSurvivability = 0;
		float MaxSpeed = 0; // cells a second
		int Damage = 0;
		float FloodChance = 0, FireChance = 0;

		void SetData(const O_AircraftSpecStatus &spec); // one squadron of that type
		void SetLunch(int squadronCount);
		float GetSurvivabilityRate() const { return MaxSurvivability > 0 ? float(Survivability) / float(MaxSurvivability) : 0; }
		float GetSquadronCountRate() const { return MaxSquadronCount > 0 ? float(SquadronCount) / float(MaxSquadronCount) : 0; }
		void AAGunHit(const UnitSpecStatus_PVE &shooter, float shootDis);
		void AircraftHit(const UnitSpecStatus_Aircraft &shooter) { Lose(shooter.Damage * shooter.SquadronCount); }

	private:
		void Lose(int damage);
	};

	struct UnitSpecStatus_Current {
		std::vector<std::string> UnitID; // by slot, as the next
		std::vector<bool> Live;
		int Survivability = 0, Armor = 0;
		bool Fire = false, Flood = false;
		int TorpedoCapacity = 0, HangarCapacity = 0, AirControlCapacity = 0;
		float TurnSpeed = 0; // turns a second
		float TurnDelay = 1; // the part of a cycle that is still to run
		int DetectRange = 0, ActionPoint = 0, MovePoint = 0, MainGunPoint = 0;

		void Init(const UnitSpecStatus_PVE &unit);
		float GetTurnSpeed() const { return Flood ? TurnSpeed * 0.5f : TurnSpeed; }
		float GetTurnCount() const;       // seconds to its turn
		float Delay_Refresh(float clock); // 0: it has the turn
		void SetResult(const BattleOutcome &fleet, const UnitSpecStatus_PVE &unitStatus);
	};

	UnitSpecStatus_UnitType UnitType = UnitSpecStatus_UnitType::Fleet;
	int PlayerNumber = 0, UnitNumber = 0;
	Ref<const PvpFleetInfo> FleetInfo;
	std::vector<Ref<const O_CalculateShip>> FleetStatus; // by slot; none for an empty one
	UnitSpecStatus_Current CurrentStatus;
	UnitSpecStatus_Hull Hull;
	UnitSpecStatus_Weapon MainGun, AAGun, Torpedo;
	UnitSpecStatus_Weapon_N MainGun_N, SecondaryGun_N;
	UnitSpecStatus_FlightDeck FlightDeck;
	UnitSpecStatus_Aircraft TorpedoBomber, DiveBomber, Fighter;

	UnitSpecStatus_PVE() = default;
	UnitSpecStatus_PVE(int playerNumber, int unitNumber, const PvpFleetInfo &fleetInfo, UnitSpecStatus_UnitType unitType);

	int GetSurvivability() const { return CurrentStatus.Survivability; }
	int GetBattleScore() const { return CurrentStatus.Survivability; }
	int GetArmor() const { return CurrentStatus.Armor; }
	// In total mode a share of survivability and armour together.
	float GetSurvivabilityRate(bool totalMode) const;
	float GetArmorRate(bool totalMode) const;
	void SetSurvivability(int value); // changes it by so much
	void SetArmor(int value);
	int GetShipExp(int shipExp) const { return shipExp * int(ShipsAfloat().size()); }
	int GetCrewExp(int crewExp) const { return crewExp * int(ShipsAfloat().size()); }
	void SetDebuff();
	std::string GetName() const;
	Ships ShipsAfloat() const;

	// --- Hits that it takes. Distances are cells.
	void MainGunHit(const UnitSpecStatus_PVE &shooter, float shootDis);
	void SecondaryGunHit(const UnitSpecStatus_PVE &shooter, float shootDis);
	void TorpedoHit(const UnitSpecStatus_PVE &shooter, int shootCount, float shootDis);
	void AircraftHit(const UnitSpecStatus_Aircraft &shooter) { SetSurvivability(-shooter.SquadronCount * shooter.Damage); }

private:
	void SetFleetInfo(const PvpFleetInfo &fleetInfo);
	void SetTorpedo(const Ships &ships);
	void SetCarriers();
	void StripInstallation();

	float FireInterval = 0, FloodInterval = 0; // on the game's clock, when the next tick may fall
};

using MapUnitType = UnitSpecStatus_PVE::UnitSpecStatus_UnitType;
