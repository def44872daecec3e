for _, name in ipairs {"a", "b", "c"} do File("scenes/" .. name .. ".xml")('<scene name="' .. name .. '"/>') end
File "scenes/full.xml" '<scene name="full"><go prefab="go_1" pos="0,0,0" rot="0,0,0,1" scale="1,1,1"/></scene>'
