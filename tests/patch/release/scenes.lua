for _, name in ipairs {"a", "b", "c"} do File("scenes/" .. name .. ".xml")('<scene name="' .. name .. '"/>') end
