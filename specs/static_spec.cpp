/*
 * Builds a static object's working copy from its table entry or another copy; only copy
 * construction forces the gun's UseCheck on.
 */
#include "specs/static_spec.h"

O_StaticObjectSpecStatus::O_StaticObjectSpecStatus(const StaticObjectSpecStatus &origin)
    : Index(origin.Index), Base(origin.Base), MainGun(origin.MainGun)
{}

O_StaticObjectSpecStatus::O_StaticObjectSpecStatus(const O_StaticObjectSpecStatus &origin)
    : Index(origin.Index), Base(origin.Base), MainGun(origin.MainGun)
{
	MainGun.UseCheck = true;
}
