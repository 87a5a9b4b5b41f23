#include "backend/manager_playfab.h"

void Manager_Playfab::OweCredit(const std::string &name)
{
	SettleCredit(name);
	OwedCreditList.push_back(name);
}

void Manager_Playfab::SettleCredit(const std::string &name) { std::erase(OwedCreditList, name); }
