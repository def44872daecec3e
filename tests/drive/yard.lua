-- A place that is put together from single files looks like the same place as a scene.
open("workshop")
waitUntil("the console wakes", function() return GMCmdGroup.GM end)
GMCmdGroup.GM.enabled = false
for _, name in ipairs {"Canvas", "Bench", "Rates"} do SceneObject.Find(name):SetActive(false) end
local eye = SceneObject.Find("Eye")
eye.transform.position, eye.transform.eulerAngles = Vector3(0, 4, -9), Vector3(16, 0, 0)
eye:GetComponent("Camera").fieldOfView = 55

resource.BundleManager.Init()
local reading = LuaSystem.ResourceManager.StartCoroutine(resource.FileManager.LoadFilelist("file:///" .. contentFolder() .. "/"))
waitUntil("the list is read", function() return reading.done end, 300)  -- files take the time they take
local yard = resource.BundleManager.GetBundle("yard", false, "SceneBundle")
yard.Visible = true  -- as soon as it can be
waitUntil("all files are there", function() return yard:IsDone() end, 300)
picture("yard-from-files")
local fromFiles = costOfPicture()
yard.Visible = false

openScene("yard")
waitFor("Yard/yard_crate")
picture("yard-as-a-scene")
expectEqual(fromFiles.triangles, costOfPicture().triangles, "triangles")
expectNoErrors()
