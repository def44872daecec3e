YardFile "yard_ground"
